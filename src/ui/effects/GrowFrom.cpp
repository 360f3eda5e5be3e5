/*
 * Puts a thing over another rectangle at that one's width, then tweens its scale to 1 and its
 * position back home.
 */
#include "ui/effects/GrowFrom.h"

#include "engine/core/Object.h"

Tween GrowFrom(Object& thing, const Rect& from, double seconds) {
  const Vec3 place = thing.rect.Position();
  // A source 50 wide and a thing 200 wide give a scale of 0.25; the width is measured before the
  // scale changes.
  thing.rect.SetScale(from.width / thing.rect.WorldRect().width);
  thing.rect.SetPosition({from.Center().x, from.Center().y, place.z});
  TweenTo(thing, Property::Scale, 1, seconds).Ease(Easing::OutCubic);
  return TweenTo(thing, Property::Position, place, seconds).Ease(Easing::OutCubic);
}
