#pragma once
#include "engine/core/Component.h"

// A component that sets sizes and places: its own or those of its children.
class Arranger : public Component {
 public:
  Arranger();
  // First for all widths (axis 0), parents before children, then for all heights: a text knows how many lines
  // it needs when its height is asked for.
  virtual void Arrange(int axis) = 0;
};

class Layout {
 public:
  // Right sizes now, for code that can't wait for the end of the frame. Only what changed is worked on.
  static void RebuildNow(Object& object);
};
