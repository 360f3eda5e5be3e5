#pragma once
#include "engine/core/Object.h"

class Countdown;
class TarvoRawImage;
class Text;

// The season on the home screen: how far the next reward is, and how long there is time. Gone without one.
class SeasonBar : public Component {
 public:
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<Text> pointsLabel;
  Ref<Countdown> bpDateLabel;
  Ref<Object> battlePassProgressBar;
  Ref<TarvoRawImage> nextReward;
  void Show();
};
