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
  lineOffsetPositions.clear();
  while (cloudPositions.size() < object().ChildCount()) {
    cloudPositions.push_back(FindCloudPosition());
    lineOffsetPositions.push_back(FindCloudPosition());
  }
  individualProgressTowardsTarget = masterProgressTowardsTarget = cloudModeToLineModeLerp = 0;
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

Vec2 FloatingCardStackContainerAnimation::PositionOnLine(size_t index, float progress) const {
  const Vec2 way = object().rect.AnchoredPosition() * -1;
  const float ahead = 0.3f * static_cast<float>(index) / static_cast<float>(cloudPositions.size());
  return way * (ahead + (1 - ahead) * progress);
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
    const size_t before = reverseCardOrderForIndividualProgress ? count - 1 - i : i;
    const float own =
        individualProgressTowardsTarget * static_cast<float>(count) - static_cast<float>(before);
    const float progress = std::clamp(std::max(own, masterProgressTowardsTarget), 0.0f, 1.0f);
    const Vec2 cloud = cloudPositions[i] + Vec2{0, 9 * std::sin(time * 2 + number)};
    const Vec2 straight = PositionOnLine(i, progress), curve = PositionOnCurve(i, progress);
    const Vec2 line = straight + (curve - straight) * linearToCurvedLineModeLerp +
                      lineOffsetPositions[i] * (lineToOffsetLineLerp * (1 - progress));
    const float apart = cloudPositions[i].Length();
    const Vec2 spread = apart > 0 ? cloudPositions[i] / apart * (spreadInfluence * spreadMultiplyer) : Vec2();
    RectTransform& card = object().Child(i).rect;
    card.SetAnchoredPosition(cloud + (line - cloud) * std::clamp(cloudModeToLineModeLerp, 0.0f, 1.0f) +
                             spread);
    card.SetAngle(5 * std::sin(time * 1.5f + number) * (1 - progress));
    card.SetScale(1 - 0.6f * progress);
  }
}
