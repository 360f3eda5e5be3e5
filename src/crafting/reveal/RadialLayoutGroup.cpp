#include "crafting/reveal/RadialLayoutGroup.h"

#include <numbers>

#include "engine/core/Binder.h"
#include "engine/data/Log.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<RadialLayoutGroup> registered;
}

void RadialLayoutGroup::Bind(Binder& bind) { bind.Value("radius", radius); }

void RadialLayoutGroup::SetItemCount(int count) {
  const int most = static_cast<int>(object().ChildCount());
  if (most < count)
    LogWarning("Requesting more children from Radial layout than possible! Add more in the scene.");
  for (int i = 0; i < most; ++i) object().Child(static_cast<size_t>(i)).SetActive(i < count);
}

void RadialLayoutGroup::SetPositions() {
  size_t count = 0;
  while (GetActiveChildAtIndex(count)) ++count;
  constexpr float top = std::numbers::pi_v<float> / 2, round = 2 * std::numbers::pi_v<float>;
  for (size_t i = 0; i < count; ++i) {
    const float angle = top - round * static_cast<float>(i) / static_cast<float>(count);
    GetActiveChildAtIndex(i)->rect.SetAnchoredPosition(GetPositionFromAngle(angle, radius));
  }
}

Vec2 RadialLayoutGroup::GetPositionFromAngle(float angle, float radius) {
  return Vec2{std::cos(angle), std::sin(angle)} * radius;
}

Object* RadialLayoutGroup::GetActiveChildAtIndex(size_t index) const {
  for (const auto& child : object().Children())
    if (child->ActiveSelf() && index-- == 0) return child.get();
  return nullptr;
}
