#pragma once
#include "engine/core/Sequence.h"

struct CameraShakeBounce {
  Vec2 direction;  // from the place of rest
  double time;     // seconds
  float magnitude = 0;
  Easing ease = Easing::Linear;
};

// Makes a shake out of a score: the larger it is, the more bounces there are and the wider they begin. Each
// goes roughly back the way of the one before.
class CameraShakeEffectTweenSequenceGenerator {
 public:
  Easing shakeInfluenceCurve = Easing::OutSine;  // from the place in the scores' range to the magnitude
  float shakeDistanceMultiplyer = 5;             // how far aside the first one goes
  float unit = 6;                                // of the screen, for 1 of a direction
  double delayTime = 0.5;
  bool isFromPlayer = true;
  std::vector<CameraShakeBounce> allBounces;

  void GenerateShakeSequence(float power, float minThreshold, float maxThreshold);
  // A target that still shakes begins anew, from where it rested.
  void TweenObjectWithCurrentShakeSequence(Object& target);
  void PrintAllBounces() const;

  static int CalculateNumberOfBounces(float magnitude);
  static double CalculateShakeTime(float magnitude);

 private:
  struct Shaking {
    Ref<Object> target;
    Vec2 rest;
    Tween tween;
  };
  std::vector<Shaking> shaking;

  Vec2 CreateRandomDirectionFromPlayer() const;
  static Vec2 CreateSemiRandomisedReflectionDirection(Vec2 direction);
};
