#pragma once
#include "engine/core/Object.h"

class Slider;

// The two volumes, for the settings.
class SoundOptions : public Component {
 public:
  void Bind(Binder& bind) override;
  void OnEnable() override;

 private:
  void MusicChanged();
  void EffectsChanged();

  Ref<Slider> musicSlider, effectsSlider;
};
