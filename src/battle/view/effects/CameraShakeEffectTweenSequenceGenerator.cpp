#include "battle/view/effects/CameraShakeEffectTweenSequenceGenerator.h"

#include "engine/data/Log.h"
#include "engine/data/Random.h"

namespace {
constexpr int maximumNumberOfBounces = 28;
constexpr float bounceMagnitudeReduction = 1.0f / maximumNumberOfBounces;

float Within(float range) { return static_cast<float>(Chance().Between(-range, range)); }
}  // namespace

int CameraShakeEffectTweenSequenceGenerator::CalculateNumberOfBounces(float magnitude) {
  return static_cast<int>(magnitude * maximumNumberOfBounces);
}

double CameraShakeEffectTweenSequenceGenerator::CalculateShakeTime(float magnitude) {
  constexpr double fastestBounceTime = 0.01, slowestBounceTime = 0.3;
  return 2 * magnitude * magnitude *
         std::lerp(slowestBounceTime, fastestBounceTime, std::clamp(magnitude, 0.0f, 1.0f));
}

Vec2 CameraShakeEffectTweenSequenceGenerator::CreateRandomDirectionFromPlayer() const {
  return {Within(shakeDistanceMultiplyer), isFromPlayer ? 1.0f : -1.0f};
}

Vec2 CameraShakeEffectTweenSequenceGenerator::CreateSemiRandomisedReflectionDirection(Vec2 direction) {
  const float x = Within(1), y = Within(1);
  return {x - direction.x, y - direction.y};
}

void CameraShakeEffectTweenSequenceGenerator::GenerateShakeSequence(float power, float minThreshold,
                                                                    float maxThreshold) {
  allBounces.clear();
  if (power < minThreshold) return;
  const float place = std::clamp((power - minThreshold) / (maxThreshold - minThreshold), 0.0f, 1.0f);
  float magnitude = shakeInfluenceCurve(place);
  const int numberOfBounces = CalculateNumberOfBounces(magnitude);
  allBounces.push_back({.direction = CreateRandomDirectionFromPlayer() * magnitude,
                        .time = CalculateShakeTime(magnitude),
                        .ease = Easing::OutSine});
  for (int i = 1; i < numberOfBounces; i++) {
    allBounces.push_back(
        {.direction = CreateSemiRandomisedReflectionDirection(allBounces.back().direction) * magnitude,
         .time = CalculateShakeTime(magnitude),
         .magnitude = magnitude});
    magnitude -= bounceMagnitudeReduction;
  }
  allBounces.back().ease = Easing::OutSine;
}

void CameraShakeEffectTweenSequenceGenerator::TweenObjectWithCurrentShakeSequence(Object& target) {
  std::erase_if(shaking, [](const Shaking& one) { return !one.target || !one.tween.Alive(); });
  if (allBounces.empty()) return;
  auto found = std::ranges::find(shaking, &target, [](const Shaking& one) { return one.target.Get(); });
  if (found == shaking.end()) {
    shaking.push_back({target, target.rect.AnchoredPosition(), {}});
    found = std::prev(shaking.end());
  }
  found->tween.Kill();
  Sequence bounces(target);
  bounces.Interval(delayTime);
  for (const CameraShakeBounce& bounce : allBounces) {
    const Vec2 offset = &bounce == &allBounces.back() ? Vec2{} : bounce.direction * unit;
    bounces.Append(
        TweenTo(target, Property::AnchoredPosition, found->rest + offset, bounce.time).Ease(bounce.ease));
  }
  found->tween = bounces;
}

void CameraShakeEffectTweenSequenceGenerator::PrintAllBounces() const {
  double total = 0;
  for (size_t i = 0; i < allBounces.size(); i++) {
    const CameraShakeBounce& bounce = allBounces[i];
    LogInfo("Bounce {} direction {} {} magnitude {} time {}", i, bounce.direction.x, bounce.direction.y,
            bounce.magnitude, bounce.time);
    total += bounce.time;
  }
  LogInfo("Total Time for camera shake is {}", total);
}
