#pragma once
#include <functional>
#include <vector>

#include "engine/draw/DisplayList.h"

// How far in from each side something fades out.
struct FadeLengths {
  float left = 0, top = 0, right = 0, bottom = 0;
  bool None() const { return left <= 0 && top <= 0 && right <= 0 && bottom <= 0; }
};

// The part of the screen that a list shows, and the strips along its sides in which it fades.
class FadingEdges {
 public:
  FadingEdges(const Rect& area, const FadeLengths& pixels);
  // Draws what lies within `bounds`. Only what reaches into a strip is masked there: that costs time.
  void Draw(DisplayList& list, const Rect& bounds, const std::function<void()>& draw) const;

 private:
  std::vector<Mask> strips;
  Rect inner;
};
