#pragma once
#include <array>

#include "engine/draw/Color.h"
#include "engine/draw/Geometry.h"

// Corner radii: top left, top right, bottom right, bottom left.
struct Corners {
  float topLeft = 0, topRight = 0, bottomRight = 0, bottomLeft = 0;

  static constexpr Corners All(float radius) { return {radius, radius, radius, radius}; }
  constexpr bool operator==(const Corners&) const = default;
};

// Colour over a rectangle: plain, from corner to corner, or from the centre outwards.
struct Fill {
  std::array<Color, 4> colors{Color::Clear(), Color::Clear(), Color::Clear(), Color::Clear()};
  bool radial = false;  // colors[0] at the centre, colors[1] on the ellipse that touches the sides

  static Fill Plain(const Color& color) { return {{color, color, color, color}}; }
  static Fill Vertical(const Color& top, const Color& bottom) { return {{top, top, bottom, bottom}}; }
  static Fill Horizontal(const Color& left, const Color& right) { return {{left, right, left, right}}; }
  // Top left, top right, bottom left, bottom right.
  static Fill FourColors(const std::array<Color, 4>& corners) { return {corners}; }
  static Fill Radial(const Color& center, const Color& rim) { return {{center, rim, rim, rim}, true}; }
  bool Visible() const {
    return std::ranges::any_of(colors, [](const Color& color) { return color.a > 0; });
  }
  bool operator==(const Fill&) const = default;
};

// A rounded rectangle: the panels, buttons, frames, shadows and glows of the game's look. A circle is one
// whose radii are half its size.
struct Shape {
  Rect rect;
  Corners radii;
  Fill fill;
  float borderWidth = 0;  // inside the rectangle
  Fill border;
  float softness = 0;  // blurs the outline over this distance: a shadow or a glow of its own

  // Drawn underneath, in the shape's own outline; a glow is a shadow without offset.
  Color shadowColor = Color::Clear();
  float shadowRadius = 0;
  Vec2 shadowOffset;
};
