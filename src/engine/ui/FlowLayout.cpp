/*
 * Breaks the children into lines by their present widths and places them line by line. Wish and
 * Arrange each build the lines anew through Lines, so heights come out right only after the widths
 * are settled.
 */
#include "engine/ui/FlowLayout.h"

void FlowLayout::Bind(Binder& bind) {
  LayoutGroup::Bind(bind);
  bind.Value("spacing", spacing);
}

std::vector<FlowLayout::Line> FlowLayout::Lines() const {
  std::vector<Line> lines;
  // The small extra keeps a rounding error from breaking a line that just fits.
  const float room = Space(0) + 0.01f;
  for (Object* child : Children()) {
    const Vec2 size = child->rect.Size();
    // With 100 of room and a spacing of 10, widths 40 and 50 share a line; a further 20 opens the
    // next. A child wider than the room gets a line to itself.
    if (lines.empty() || lines.back().size.x + spacing.x + size.x > room) lines.emplace_back();
    Line& line = lines.back();
    line.size.x += size.x + (line.children.empty() ? 0 : spacing.x);
    line.size.y = std::max(line.size.y, size.y);
    line.children.push_back(child);
  }
  return lines;
}

LayoutGroup::Length FlowLayout::Wish(int axis) const {
  if (axis == 0) return {.preferred = object().rect.Width()};  // it takes the width that it is given
  float height = padding.Sum(1);
  const auto lines = Lines();
  for (const Line& line : lines) height += line.size.y;
  if (!lines.empty()) height += spacing.y * static_cast<float>(lines.size() - 1);
  return {.preferred = height};
}

void FlowLayout::Arrange(int axis) {
  float top = padding.top;
  for (const Line& line : Lines()) {
    float left = padding.left + (Space(0) - line.size.x) * AlignPart(0);
    for (Object* child : line.children) {
      const Vec2 size = child->rect.Size();
      axis == 0 ? Put(*child, 0, left, size.x) : Put(*child, 1, top, size.y);
      left += size.x + spacing.x;
    }
    top += line.size.y + spacing.y;
  }
}
