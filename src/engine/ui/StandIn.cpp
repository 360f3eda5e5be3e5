/*
 * Draws a rounded box in a colour made from the name and, if there is room, the last part of that
 * name in its middle. Sizes are in the units of the rectangle, while the font works in the
 * screen's pixels, so each glyph is scaled back by `unit`.
 */
#include "engine/ui/StandIn.h"

#include "engine/ui/TextFonts.h"

namespace {
// Another one for each name, so that they can be told apart at a glance.
Color ColorFor(const std::string& name) {
  // The hash picks one of 360 hues on a circle of length 6. Hue 0 gives 0.65 for red and 0.25 for
  // green and blue; channels stay within these limits, so that the white label stands out.
  const auto hash = static_cast<uint32_t>(std::hash<std::string>()(name));
  const float hue = static_cast<float>(hash % 360) / 60;
  const auto channel = [&](float shift) {
    const float place = std::fmod(hue + shift, 6.0f);
    return 0.25f + 0.4f * std::clamp(std::abs(place - 3) - 1, 0.0f, 1.0f);
  };
  return {channel(0), channel(4), channel(2)};
}
}  // namespace

void DrawStandIn(DrawContext& context, const Rect& rect, const std::string& name) {
  const float radius = std::min(rect.width, rect.height) * 0.08f;
  const Color color = ColorFor(name);
  context.list.AddShape(context.MakePaint(), {.rect = rect,
                                              .radii = Corners::All(radius),
                                              .fill = Fill::Vertical(color, Mix(color, Color::Black(), 0.4f)),
                                              .borderWidth = std::max(2.0f, radius / 5),
                                              .border = Fill::Plain(Color::White(0.35f))});
  // Without a slash rfind gives npos, and adding 1 wraps to 0: the whole name is kept.
  const std::string label = name.substr(name.rfind('/') + 1);
  if (label.empty()) return;
  // Long names shrink to fit the width: four letters in 100 by 100 get 37.5, not 40.
  const float size = std::min(rect.height * 0.4f, rect.width * 1.5f / static_cast<float>(label.size()));
  const float pixels = std::round(size * context.pixels);
  if (pixels < 5) return;
  const FontFacePtr face = TextFonts::Open("", false, pixels);
  if (!face) return;
  const float unit = 1 / context.pixels;
  float width = 0;
  for (const char c : label) width += face->Find(static_cast<unsigned char>(c)).advance * unit;
  Vec2 pen{rect.Center().x - width / 2, rect.Center().y + size * 0.35f};
  for (const char c : label) {
    const Glyph& glyph = face->Find(static_cast<unsigned char>(c));
    if (glyph.atlas) {
      Quad quad{.rect = {pen.x + glyph.rect.x * unit, pen.y + glyph.rect.y * unit, glyph.rect.width * unit,
                         glyph.rect.height * unit},
                .uv = glyph.uv};
      quad.SetColor(Color::White(0.9f));
      context.list.AddQuad(context.MakePaint(glyph.atlas), quad);
    }
    pen.x += glyph.advance * unit;
  }
}
