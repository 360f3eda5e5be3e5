#include "battle/view/effects/ArenaWindTweens.h"

#include "engine/core/Binder.h"
#include "engine/core/Sequence.h"
#include "engine/data/Random.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<ArenaWindTweens> registered;

constexpr float transitionMovementRange = 10, transitionRandomisationRange = 7;  // degrees
constexpr float loopMovementRange = 5, loopRandomisationRange = 3;
constexpr float transitionBaseTime = 0.5f, transitionTimeRange = 0.5f;  // seconds
constexpr float loopBaseTime = 3, loopTimeRange = 1;
constexpr float shortestTime = 0.1f;  // chance could bring it down to nothing
constexpr int loopCount = 9000;

float RandomInRange(float differential) {
  return static_cast<float>(Chance().Between(-differential, differential));
}
}  // namespace

void ArenaWindTweens::Bind(Binder& bind) { bind.Value("boostWindInLoop", boostWindInLoop); }

void ArenaWindTweens::Awake() {
  affectedTransforms.clear();
  object().Visit([this](Object& part) {
    if (part.name == "sways") affectedTransforms.emplace_back(part);
  });
  baseRotations.clear();
  for (const auto& decoration : affectedTransforms) baseRotations.push_back(decoration->rect.Angle());
}

int ArenaWindTweens::WindDirection(Vec3 source, Vec3 target) {
  const bool fromBelow = source.y < target.y, fromLeft = source.x < target.x;
  return fromBelow == fromLeft ? -1 : 1;
}

float ArenaWindTweens::AdjustIntensityForDistance(float initialIntensity, float distance) const {
  return std::clamp(initialIntensity - windDistanceFalloff * distance, 0.001f, 1.0f);
}

void ArenaWindTweens::ApplyWind(Vec3 windSource, float windIntensity) {
  for (size_t i = 0; i < affectedTransforms.size(); i++) {
    const auto& decoration = affectedTransforms[i];
    if (!decoration) continue;
    KillTweens(decoration);
    const auto way = static_cast<float>(WindDirection(windSource, decoration->rect.Position()));
    const float lean = baseRotations[i] + windIntensity * transitionMovementRange * way +
                       RandomInRange(transitionRandomisationRange / windIntensity);
    const float leanTime = transitionBaseTime / windIntensity + RandomInRange(transitionTimeRange);
    const float sway = lean + windIntensity * loopMovementRange + RandomInRange(loopRandomisationRange);
    const float swayTime = RandomInRange(loopTimeRange) + loopBaseTime / (boostWindInLoop * windIntensity);
    const Vec3 turn = decoration->rect.LocalRotation().Angles();
    Sequence(decoration)
        .Append(TweenTo(decoration, Property::Rotation, TurnValue{turn.x, turn.y, lean},
                        std::max(leanTime, shortestTime))
                    .Ease(transitionEase))
        .Append(TweenTo(decoration, Property::Rotation, TurnValue{turn.x, turn.y, sway},
                        std::max(swayTime, shortestTime))
                    .Ease(loopEase)
                    .Loops(loopCount, Loop::ThereAndBack));
  }
}
