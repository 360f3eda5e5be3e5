#pragma once
#include "engine/core/Object.h"

// One touch or the mouse, in the units of the canvas (y up).
struct Pointer {
  int id = 0;
  Vec2 position, pressPosition;
  Vec2 delta;            // since the event before
  double pressTime = 0;  // game time of the press
  Ref<Object> pressed;   // what was under it when it went down
  Ref<Object> hovered;   // topmost now
  Ref<Object> dragged;   // who takes the drag
  bool dragging = false;
  bool clickAllowed = true;  // a drag, or a handler, forbids the click that would follow
};

// A component takes part by deriving from what it wants to hear. The topmost object under the pointer is
// asked first, then its parents, until one has such a component.
class PressHandler {
 public:
  virtual ~PressHandler() = default;
  virtual void OnPointerDown(Pointer&) {}
  virtual void OnPointerUp(Pointer&) {}  // always told to who heard the press, wherever the pointer went up
};

class ClickHandler {
 public:
  virtual ~ClickHandler() = default;
  virtual void OnPointerClick(Pointer&) = 0;
};

class HoverHandler {
 public:
  virtual ~HoverHandler() = default;
  virtual void OnPointerEnter(Pointer&) {}
  virtual void OnPointerExit(Pointer&) {}
};

class DragHandler {
 public:
  virtual ~DragHandler() = default;
  // False passes the drag on to the next parent, such as an outer scroll view for the other direction.
  virtual bool OnBeginDrag(Pointer&) { return true; }
  virtual void OnDrag(Pointer&) = 0;
  virtual void OnEndDrag(Pointer&) {}
};

// Hears every drag that begins on something below it, whoever takes it, and after them.
class DragWatcher {
 public:
  virtual ~DragWatcher() = default;
  virtual void OnBeginDrag(Pointer&) {}
  virtual void OnDrag(Pointer&) {}
  virtual void OnEndDrag(Pointer&) {}
};

class DropHandler {
 public:
  virtual ~DropHandler() = default;
  virtual void OnDrop(Pointer&) = 0;  // pointer.dragged was let go over this
};

class WheelHandler {
 public:
  virtual ~WheelHandler() = default;
  virtual void OnWheel(Pointer&, Vec2 notches) = 0;
};
