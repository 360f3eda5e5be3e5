#include "engine/ui/Panel.h"

namespace {
enum class Direction { Vertical, Horizontal, Corners, Radial };

Fill MakeFill(const char* name, const std::vector<Color>& colors, Direction direction) {
  if (colors.size() == 1) return Fill::Plain(colors[0]);
  if (colors.size() == 4) return Fill::FourColors({colors[0], colors[1], colors[2], colors[3]});
  if (colors.size() != 2) throw std::runtime_error(fmt::format("{} takes 1, 2 or 4 colours", name));
  switch (direction) {
    case Direction::Horizontal:
      return Fill::Horizontal(colors[0], colors[1]);
    case Direction::Corners:
      return Fill::FourColors(
          {colors[0], Mix(colors[0], colors[1], 0.5f), Mix(colors[0], colors[1], 0.5f), colors[1]});
    case Direction::Radial:
      return Fill::Radial(colors[0], colors[1]);
    default:
      return Fill::Vertical(colors[0], colors[1]);
  }
}

Fill Tinted(Fill fill, const Color& tint) {
  for (Color& color : fill.colors) color = color * tint;
  return fill;
}
}  // namespace

void Panel::Bind(Binder& bind) {
  Graphic::Bind(bind);
  Direction direction = Direction::Vertical;
  bind.Choice("fillStyle", direction, {"vertical", "horizontal", "corners", "radial"});
  std::vector<Color> fill, border;
  bind.Value("fill", fill).Value("borderColor", border).Value("border", shape.borderWidth);
  if (!fill.empty()) shape.fill = MakeFill("fill", fill, direction);
  if (!border.empty()) shape.border = MakeFill("borderColor", border, Direction::Vertical);

  std::vector<float> radius, shadow;
  bind.Value("radius", radius).Value("shadow", shadow).Value("softness", shape.softness);
  if (radius.size() == 1) shape.radii = Corners::All(radius[0]);
  if (radius.size() == 4) shape.radii = {radius[0], radius[1], radius[2], radius[3]};
  if (!radius.empty() && radius.size() != 1 && radius.size() != 4)
    throw std::runtime_error("radius takes 1 or 4 numbers");
  if (!shadow.empty()) {
    if (shadow.size() != 3) throw std::runtime_error("shadow is \"right down blur\"");
    shape.shadowOffset = {shadow[0], shadow[1]};
    shape.shadowRadius = shadow[2];
    shape.shadowColor = Color::Black(0.45f);
  }
  bind.Value("shadowColor", shape.shadowColor);
}

Corners Panel::Radii(const Rect& rect) const {
  const float most = std::min(rect.width, rect.height) / 2;
  const auto& [topLeft, topRight, bottomRight, bottomLeft] = shape.radii;
  return {std::min(topLeft, most), std::min(topRight, most), std::min(bottomRight, most),
          std::min(bottomLeft, most)};
}

void Panel::Draw(DrawContext& context) {
  Shape drawn = shape;
  drawn.rect = DrawRect();
  if (drawn.rect.Empty()) return;
  drawn.radii = Radii(drawn.rect);
  drawn.fill = Tinted(drawn.fill, color);
  drawn.border = Tinted(drawn.border, color);
  drawn.shadowColor.a *= color.a;
  const bool visible =
      drawn.fill.Visible() || (drawn.borderWidth > 0 && drawn.border.Visible()) || drawn.shadowColor.a > 0;
  if (!visible) return;
  context.list.AddShape(MakePaint(context), drawn);
}

Rect Panel::DrawnArea() const {
  const Rect rect = DrawRect();
  const float reach =
      shape.shadowRadius + std::max(std::abs(shape.shadowOffset.x), std::abs(shape.shadowOffset.y));
  return rect.Grown(std::max(shape.softness, shape.shadowColor.a > 0 ? reach : 0));
}

Mask Panel::MaskShape(DrawContext& context) const {
  return {.transform = context.transform, .rect = DrawRect(), .radii = Radii(DrawRect())};
}
