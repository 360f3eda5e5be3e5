#pragma once
#include "engine/ui/Graphic.h"

// A line through any number of points, in the object's own space.
class Line : public Graphic {
 public:
  std::vector<Vec2> points;  // y up, from the pivot
  float width = 6;
  std::vector<Color> colors{Color::White()};  // spread evenly from its start to its end; `color` tints them
  bool closed = false;

  Line() { takesTouches = false; }
  void Draw(DrawContext& context) override;
  Rect DrawnArea() const override;
  void Bind(Binder& bind) override;
};
