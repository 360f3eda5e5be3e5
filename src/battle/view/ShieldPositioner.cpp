#include "battle/view/ShieldPositioner.h"

#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/SizeFitters.h"

namespace {
Registered<ShieldPositioner> registered;
}

void ShieldPositioner::Awake() {
  mainCanvas = world().Root();
  safeCanvas = object().GetInParent<SafeArea>()->object();
}

// What is set from outside is scaled once.
void ShieldPositioner::Update() {
  RectTransform& rect = object().rect;
  const Vec2 change = rect.OffsetMax() - lastYUpdate;
  if (change.x * change.x + change.y * change.y < 1e-10f) return;
  const Vec2 whole = mainCanvas->rect.Size(), part = safeCanvas->rect.Size();
  const auto scaled = [&](Vec2 offset) {
    return Vec2{offset.x * whole.x / part.x, offset.y * whole.y / part.y};
  };
  lastYUpdate = scaled(rect.OffsetMax());
  rect.SetOffsets(scaled(rect.OffsetMin()), lastYUpdate);
}
