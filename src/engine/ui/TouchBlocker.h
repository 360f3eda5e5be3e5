#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"

// Invisible. Keeps every touch on it from what lies below and from what it is in.
class TouchBlocker : public Graphic,
                     public PressHandler,
                     public ClickHandler,
                     public DragHandler,
                     public WheelHandler {
 public:
  void Draw(DrawContext&) override {}
  void OnPointerClick(Pointer&) override {}
  void OnDrag(Pointer&) override {}
  void OnWheel(Pointer&, Vec2) override {}
};
