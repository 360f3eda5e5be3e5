/*
 * Turns rectangles with fractions into whole pixels in three ways and compares the results. As
 * right and bottom lie outside, neighbours that share an edge don't overlap.
 */
#pragma once
#include <algorithm>
#include <cmath>

#include "engine/draw/Geometry.h"

// Whole pixels: left and top belong to it, right and bottom don't.
struct PixelRect {
  int left = 0, top = 0, right = 0, bottom = 0;

  bool Empty() const { return left >= right || top >= bottom; }
  bool Overlaps(const PixelRect& other) const {
    return left < other.right && other.left < right && top < other.bottom && other.top < bottom;
  }
  bool Holds(const PixelRect& other) const {
    return left <= other.left && top <= other.top && right >= other.right && bottom >= other.bottom;
  }
  // Rectangles that lie apart give one with its sides crossed, which Empty reports.
  PixelRect Intersection(const PixelRect& other) const {
    return {std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
            std::min(bottom, other.bottom)};
  }

  // Grows to whole pixels: 1.2 to 3.4 becomes 1 to 4.
  static PixelRect Touched(const Rect& rect) {
    return {Whole(std::floor(rect.x)), Whole(std::floor(rect.y)), Whole(std::ceil(rect.Right())),
            Whole(std::ceil(rect.Bottom()))};
  }
  // Here 1.2 to 3.4 becomes 1 to 3.
  static PixelRect Nearest(const Rect& rect) {
    return {Whole(std::round(rect.x)), Whole(std::round(rect.y)), Whole(std::round(rect.Right())),
            Whole(std::round(rect.Bottom()))};
  }
  // Shrinks to the pixels that are filled: 1.2 to 3.4 becomes 2 to 3.
  static PixelRect Covered(const Rect& rect) {
    constexpr float Slack = 1.0f / 256;  // what lies this near a pixel's rim covers the pixel
    return {Whole(std::ceil(rect.x - Slack)), Whole(std::ceil(rect.y - Slack)),
            Whole(std::floor(rect.Right() + Slack)), Whole(std::floor(rect.Bottom() + Slack))};
  }

 private:
  // Limits the value before the cast, which is undefined beyond the range of int; in this order of
  // arguments NaN becomes -1000000.
  static int Whole(float value) { return static_cast<int>(std::min(1e6f, std::max(-1e6f, value))); }
};
