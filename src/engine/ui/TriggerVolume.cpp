#include "engine/ui/TriggerVolume.h"

#include "engine/core/World.h"

namespace {
struct Shown {
  std::vector<TriggerVolume*> volumes;
};
}  // namespace

void TriggerVolume::OnEnable() {
  inside.clear();
  world().Get<Shown>().volumes.push_back(this);
}

void TriggerVolume::OnDisable() { std::erase(world().Get<Shown>().volumes, this); }

void TriggerVolume::Update() {
  if (entered.Empty()) return;
  const Rect own = object().rect.WorldRect();
  const auto before = std::exchange(inside, {});
  for (TriggerVolume* other : std::vector(world().Get<Shown>().volumes)) {
    if (other == this || !own.Overlaps(other->object().rect.WorldRect())) continue;
    inside.push_back(other);
    if (std::ranges::find(before, other) == before.end()) entered(*other);
  }
}
