#pragma once
#include "engine/core/RectTransform.h"
#include "engine/ui/Markup.h"

// The part of an element that says where it lies, worked out once for all objects made of it.
struct RectAttributes {
  Vec2 anchorMin{0, 0}, anchorMax{1, 1}, pivot{0.5f, 0.5f}, sizeDelta;
  Vec3 position, scale{1, 1, 1};
  Rotation rotation;

  // Takes its attributes out of the element. One without any fills its parent.
  static RectAttributes Take(Markup& element);
  void ApplyTo(RectTransform& rect) const;
};
