#include "crafting/reveal/FloatingCardStackContainerAnimation.h"

#include <numbers>

#include "engine/core/World.h"
#include "engine/data/Random.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<FloatingCardStackContainerAnimation> registered;
}

void FloatingCardStackContainerAnimation::SetupChildren() {
  cloudPositions.clear();
  while (cloudPositions.size() < object().ChildCount()) cloudPositions.push_back(FindCloudPosition());
  individualProgressTowardsTarget = cloudModeToLineModeLerp = 0;
  isRunning = true;
}

// Not on top of another card, if there is room for it.
Vec2 FloatingCardStackContainerAnimation::FindCloudPosition() const {
  const auto draw = [](float extent) { return static_cast<float>(Chance().Between(-extent, extent)); };
  Vec2 place;
  for (int attempt = 0; attempt <= findUniquePositionMaxAttempts; ++attempt) {
    place = {draw(cloudModeCloudExtents.x), draw(cloudModeCloudExtents.y)};
    if (std::ranges::none_of(cloudPositions,
                             [&](Vec2 other) { return (place - other).Length() < cloudModeSpacing; }))
      break;
  }
  return place;
}

// Half a circle over the way to the centre; each card begins a little further along it.
Vec2 FloatingCardStackContainerAnimation::PositionOnCurve(size_t index, float progress) const {
  const Vec2 origin = object().rect.AnchoredPosition(), middle = origin / 2;
  const float start = std::atan2(origin.y, origin.x);
  const float ahead = 0.3f * std::numbers::pi_v<float> * static_cast<float>(index) /
                      static_cast<float>(cloudPositions.size());
  const float angle = start + ahead + (std::numbers::pi_v<float> - ahead) * progress;
  return middle + Vec2{std::cos(angle), std::sin(angle)} * middle.Length() - origin;
}

void FloatingCardStackContainerAnimation::Update() {
  if (isRunning) UpdatePositions();
}

void FloatingCardStackContainerAnimation::UpdatePositions() {
  const size_t count = std::min(cloudPositions.size(), object().ChildCount());
  const auto time = static_cast<float>(object().world().clock.time);
  for (size_t i = 0; i < count; ++i) {
    const auto number = static_cast<float>(i);
    const float progress =
        std::clamp(individualProgressTowardsTarget * static_cast<float>(count) - number, 0.0f, 1.0f);
    const Vec2 cloud = cloudPositions[i] + Vec2{0, 9 * std::sin(time * 2 + number)};
    const Vec2 curve = PositionOnCurve(i, progress);
    RectTransform& card = object().Child(i).rect;
    card.SetAnchoredPosition(cloud + (curve - cloud) * std::clamp(cloudModeToLineModeLerp, 0.0f, 1.0f));
    card.SetAngle(5 * std::sin(time * 1.5f + number) * (1 - progress));
    card.SetScale(1 - 0.6f * progress);
  }
}
