#pragma once
#include "engine/core/Tween.h"

// Draws the eye: a short shake now and then.
class ShakeOccasionallyTween : public Component {
 public:
  Vec2 duration{0.35f, 0.6f};  // each from the least to the most
  Vec2 strength{8, 16};
  Vec2 pause{2, 5};
  bool playsAtOnce = true;

  void StartShakeLoop();
  void StopShakeLoop();
  void ShakeOnce();  // a running loop goes on after it

  void Bind(Binder& bind) override;
  void OnEnable() override;
  void OnDisable() override { StopShakeLoop(); }

 private:
  void ShakeNow();
  void Rest();

  bool looping = false;
  std::optional<Vec2> place;  // where it belongs, while it shakes
  Tween shake;
  Timer next;
};
