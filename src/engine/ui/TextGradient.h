#pragma once
#include <string>

#include "engine/draw/Color.h"

// Colours at the corners of each line's letters, multiplied with the text's own colour.
struct TextGradient {
  Color topLeft, topRight, bottomLeft, bottomRight;

  static TextGradient Vertical(const Color& top, const Color& bottom) { return {top, top, bottom, bottom}; }
  // "#FFE9A0 #F2B33D" from top to bottom, four colours for the corners, or the name of a theme's value that
  // holds these. Throws what is wrong.
  static TextGradient Parse(const std::string& text);

  Color At(float across, float down) const {
    return Mix(Mix(topLeft, topRight, across), Mix(bottomLeft, bottomRight, across), down);
  }
  bool operator==(const TextGradient&) const = default;
};
