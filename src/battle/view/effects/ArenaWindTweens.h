#pragma once
#include "engine/core/Easing.h"
#include "engine/core/Object.h"

// Leans the decorations of an arena (all parts named "sways") away from where the wind comes from, and lets
// them rock there until the next gust.
class ArenaWindTweens : public Component {
 public:
  std::vector<Ref<Object>> affectedTransforms;
  Easing transitionEase = Easing::OutSine, loopEase = Easing::InOutSine;
  float boostWindInLoop = 3;  // higher ones rock faster
  float windDistanceFalloff = 10;

  // An intensity of 1 is a storm; it must be above 0.
  void ApplyWind(Vec3 windSource, float windIntensity);
  // Which way something at the target leans: 1 is counter-clockwise.
  static int WindDirection(Vec3 source, Vec3 target);
  float AdjustIntensityForDistance(float initialIntensity, float distance) const;

  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  std::vector<float> baseRotations;  // degrees
};
