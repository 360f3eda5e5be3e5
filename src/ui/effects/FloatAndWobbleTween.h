#pragma once
#include "engine/core/Tween.h"

// Lets an object hover about its place, never twice the same way: it drifts to a spot near the start, bobs
// there a moment, and drifts on.
class FloatAndWobbleTween : public Component {
 public:
  Vec2 adjustmentMovementRange{14, 14};  // how far from the start it may drift
  float adjustmentRotationRange = 3;     // degrees
  Vec2 hoverMovementTarget{0, 12};
  float hoverRotationRange = 1.5f;
  double startDelay = 0;
  bool playsAtOnce = true;

  void Play();
  void Stop();  // back at the start
  void KillAllTweens();

  void Bind(Binder& bind) override;
  void OnEnable() override;
  void OnDisable() override {
    if (started) Stop();
  }
  virtual Vec2 SelectAdjustmentPosition();
  virtual float SelectAdjustmentRotation();
  virtual Vec2 CreateHoverPosition(Vec2 endAdjustmentPosition);

 protected:
  Vec2 startPosition;
  float startAngle = 0;

 private:
  void Begin();
  void Adjust();
  void Hover();

  bool started = false, hovering = false;
  Tween movement, rotation;
  Timer timer;
};
