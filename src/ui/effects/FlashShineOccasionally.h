#pragma once
#include "engine/core/Tween.h"

// Sends a band of light across its picture now and then.
class FlashShineOccasionally : public Component {
 public:
  Vec2 pause{2.5f, 5};  // seconds, from the least to the most
  double duration = 0.7;
  bool playsAtOnce = true;

  void StartFlashesAnimation();
  void StopFlashes();
  void FlashOnce();

  void Bind(Binder& bind) override;
  void OnEnable() override;
  void OnDisable() override { StopFlashes(); }

 private:
  void Schedule();
  void SetPlace(float place);
  Timer next;
  Tween flash;
};
using FlashShineOccasionallyOnRawImage = FlashShineOccasionally;
