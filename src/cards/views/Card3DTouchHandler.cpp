#include "cards/views/Card3DTouchHandler.h"

#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<Card3DTouchHandler> registered;
constexpr float unit = 300;  // about half a card
constexpr float leastStep = 0.005f * unit, flickWay = 1.5f * unit;
}  // namespace

bool Card3DTouchHandler::OnBeginDrag(Pointer& pointer) {
  KillTweens(object());
  startPosition = lastPosition = object().rect.Position().Flat();
  clickOffset = startPosition - pointer.pressPosition;
  flick = false;
  return true;
}

void Card3DTouchHandler::OnDrag(Pointer& pointer) {
  const Vec2 place = pointer.position + clickOffset, step = place - std::exchange(lastPosition, place);
  object().rect.SetPosition({place.x, place.y, object().rect.Position().z});
  flick = step.Length() > leastStep;
  if (flick) flickPosition = startPosition + step * (flickWay / step.Length());
}

void Card3DTouchHandler::OnEndDrag(Pointer&) {
  // Its middle stays in sight, so that it can always be taken up again.
  const Rect room = object().Parent()->rect.WorldRect().Grown(-unit / 2);
  flickPosition = {std::clamp(flickPosition.x, room.x, room.Right()),
                   std::clamp(flickPosition.y, room.y, room.Bottom())};
  flick ? MoveTo(flickPosition, 0.3) : MoveTo(startPosition, 0.2);
}

void Card3DTouchHandler::MoveTo(Vec2 place, double seconds) {
  TweenTo(object(), Property::Position, {place.x, place.y, object().rect.Position().z}, seconds);
}
