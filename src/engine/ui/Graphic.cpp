/*
 * Flips the y-up local rectangle for drawing: its far edge, negated, becomes the top.
 */
#include "engine/ui/Graphic.h"

#include "engine/core/Object.h"

Rect Graphic::DrawRect() const {
  const Rect local = object().rect.LocalRect();
  return {local.x, -local.Bottom(), local.width, local.height};
}
