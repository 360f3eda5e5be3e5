#include "battle/view/effects/CameraShakeEffect.h"

#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<CameraShakeEffectV3> bounces;
Registered<CameraShakeEffect> plain;
Registered<AnimatorCameraShakeEffect> clips;

struct Range {
  float least, most;
};
constexpr Range turnPower{200, 800}, energyArrows{1, 9}, powerArrows{1, 200};
}  // namespace

void BaseCameraShakeEffect::Bind(Binder& bind) {
  bind.Choice("shakeType", shakeType, {"turnPower", "allArrowAbilities", "powerArrowAbilitiesOnly"});
  bind.Value("containers", containers);
}

void BaseCameraShakeEffect::Start() {
  for (const std::string& name : containers) containersToShake.emplace_back(world().Root().Find(name));
}

void BaseCameraShakeEffect::SetThresholdsBasedOnType(bool isPowerArrow) {
  const Range range = shakeType == ShakeEffectType::TurnPower ? turnPower
                      : isPowerArrow                          ? powerArrows
                                                              : energyArrows;
  minScoreThreshold = range.least;
  maxScoreThreshold = range.most;
}

float BaseCameraShakeEffect::Influence(float score) const {
  return std::clamp((score - minScoreThreshold) / (maxScoreThreshold - minScoreThreshold), 0.0f, 1.0f);
}

void BaseCameraShakeEffect::StartCameraShake(float score, double delay, bool isGameMasterVersion,
                                             bool isPowerArrow, bool isFromPlayer) {
  if (isGameMasterVersion && shakeType != ShakeEffectType::TurnPower) return;
  SetThresholdsBasedOnType(isPowerArrow);
  const double now = world().clock.time;
  if (now >= shakeCoolDownTimer) shakeCoolDownTimer = now + Shake(score, delay, isFromPlayer);
}

double CameraShakeEffectV3::Shake(float score, double, bool isFromPlayer) {
  constexpr double coolDown = 1.5;
  shakeGenerator.isFromPlayer = isFromPlayer;
  shakeGenerator.GenerateShakeSequence(score, minScoreThreshold, maxScoreThreshold);
  for (const auto& container : containersToShake)
    if (container) shakeGenerator.TweenObjectWithCurrentShakeSequence(*container);
  return coolDown;
}

double CameraShakeEffect::Shake(float score, double delay, bool) {
  constexpr Vec3 strongest{50, 50, 0};
  const float influence = Influence(score);
  if (influence == 0) return 0;
  const double duration = std::lerp(0.2, 1.0, influence);
  for (const auto& container : containersToShake)
    ::Shake(container, Property::AnchoredPosition, strongest * influence, duration, 10, 0).Delay(delay);
  return duration;
}

double AnimatorCameraShakeEffect::Shake(float score, double delay, bool) {
  constexpr float influenceFractionCap = 10;
  const float influence = Influence(score) / influenceFractionCap;
  if (influence == 0) return 0;
  After(delay, [this, influence] {
    auto* animation = object().Get<Clips>();
    animation->SetFloat("ShakeBlend", influence);
    animation->SetTrigger("Shake");
  });
  return 0;
}
