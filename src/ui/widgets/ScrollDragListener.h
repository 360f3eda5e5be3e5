#pragma once
#include "engine/core/Component.h"
#include "engine/ui/Pointer.h"

// Base of what is swiped, also through the lists in it: tells whether a drag goes sideways or up and down.
class ScrollDragListener : public Component, public DragWatcher {
 public:
  enum class DragDirection { None, Horizontal, Vertical };
  DragDirection dragDirection = DragDirection::None;

  void OnDrag(Pointer& pointer) override {
    const Vec2 way{std::abs(pointer.delta.x), std::abs(pointer.delta.y)};
    if (way.x != way.y) SetDragDirection(way.x > way.y ? DragDirection::Horizontal : DragDirection::Vertical);
  }
  virtual void SetDragDirection(DragDirection direction) { dragDirection = direction; }
};
