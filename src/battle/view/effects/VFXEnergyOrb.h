#pragma once
#include "engine/core/Tween.h"

// Carries energy from one place to another: it pops up, hops over and is gone. As a bubble it bursts there,
// and the battery in it tumbles away.
class VFXEnergyOrb : public Component {
 public:
  static void Fly(Object& from, Object& to, bool asBubble, std::function<void()> arrived = {});

  void Bind(Binder& bind) override;

 private:
  Ref<Object> orb, bubble, battery;
  std::function<void()> arrived;

  void BeginAnimation(Vec2 target, bool asBubble, double animationSpeed);
  void MoveToTarget(Vec2 target, double animationSpeed);
  void BurstBubble();
  void Finish();
};
