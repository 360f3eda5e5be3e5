#include "engine/ui/RadialFill.h"

#include <algorithm>

namespace {
// Where a ray from a place in the square, or on its rim, leaves it.
Vec2 Exit(Vec2 pivot, float angle) {
  const Vec2 way{std::cos(angle), std::sin(angle)};
  float length = INFINITY;
  const auto limit = [&](float from, float step) {
    if (std::abs(step) > 1e-6f) length = std::min(length, ((step > 0 ? 1 : 0) - from) / step);
  };
  limit(pivot.x, way.x);
  limit(pivot.y, way.y);
  return pivot + way * std::max(length, 0.0f);
}
}  // namespace

std::vector<Vec2> RadialFill(Vec2 pivot, float start, float sweep) {
  constexpr float whole = 6.2831853f;
  std::vector<Vec2> outline{pivot, Exit(pivot, start)};
  // The corners that the hand passes, in the order in which it does.
  std::vector<std::pair<float, Vec2>> corners;
  for (const Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{1, 1}, Vec2{0, 1}}) {
    const Vec2 away = corner - pivot;
    if (away == Vec2{}) continue;
    float turned = std::fmod(std::atan2(away.y, away.x) - start, whole);
    if (sweep < 0) turned = -turned;
    if (turned < 0) turned += whole;
    if (turned > 1e-4f && turned < std::abs(sweep) - 1e-4f) corners.emplace_back(turned, corner);
  }
  std::sort(corners.begin(), corners.end(), [](auto& a, auto& b) { return a.first < b.first; });
  for (auto& [turned, corner] : corners) outline.push_back(corner);
  outline.push_back(Exit(pivot, start + sweep));
  return outline;
}
