#pragma once
#include <array>
#include <span>

#include "engine/draw/PixelRect.h"

// A triangle or four-sided area on the screen with smoothed or sharp edges. Two areas that meet at a sharp
// edge share out its pixels: none twice, none left out.
class ConvexArea {
 public:
  // One row's pixels: all within [left, right), fully covered ones within [innerLeft, innerRight).
  struct Row {
    int left, right, innerLeft, innerRight;
  };

  // Bit i of `soft` smooths the edge from corner i to the next.
  ConvexArea(std::span<const Vec2> corners, unsigned soft);

  const PixelRect& Bounds() const { return bounds; }
  bool Holds(const PixelRect& pixels) const;  // covers all of them fully
  Row RowAt(int y, int left, int right) const;
  uint8_t Coverage(int x, int y) const;

 private:
  struct Edge {
    float a, b, c;  // a x + b y + c is a pixel centre's distance inwards
    bool soft;
    bool owner;  // takes the pixels whose centre lies on it
  };

  std::array<Edge, 4> edges;
  int count = 0;
  PixelRect bounds;
};
