#include "engine/ui/TextPainter.h"

#include "engine/ui/Sprites.h"
#include "engine/ui/TextFonts.h"

namespace {

Quad QuadOf(const Glyph& glyph, Vec2 pen, const Color& color) {
  Quad quad{.rect = glyph.rect.Moved(pen), .uv = glyph.uv};
  quad.SetColor(color);
  return quad;
}

// Runs over the letters of a line, from the top of its capitals to the baseline.
struct GradientArea {
  Rect area;
  void Color(Quad& quad, const TextGradient& gradient) const {
    const auto at = [&](float x, float y) {
      return gradient.At(std::clamp((x - area.x) / area.width, 0.0f, 1.0f),
                         std::clamp((y - area.y) / area.height, 0.0f, 1.0f));
    };
    const Rect& rect = quad.rect;
    quad.colors[0] = quad.colors[0] * at(rect.x, rect.y);
    quad.colors[1] = quad.colors[1] * at(rect.Right(), rect.y);
    quad.colors[2] = quad.colors[2] * at(rect.x, rect.Bottom());
    quad.colors[3] = quad.colors[3] * at(rect.Right(), rect.Bottom());
  }
};

}  // namespace

void TextPainter::Record(const Source& source) {
  for (auto& layer : layers) layer.clear();
  pixels = source.pixels;
  const size_t shown = source.maxCharacters < 0 ? SIZE_MAX : static_cast<size_t>(source.maxCharacters);
  const auto& characters = source.layout.characters;
  for (const auto& line : source.layout.lines) {
    const size_t end = std::min(line.end, shown);
    for (size_t first = line.first, next; first < end; first = next) {
      for (next = first + 1; next < end && characters[next].run == characters[first].run;) ++next;
      RecordRun(source, line, first, next);
    }
  }
}

void TextPainter::RecordRun(const Source& source, const TextLayout::Line& line, size_t first, size_t end) {
  const TextLook& look = source.look;
  const TextRun& run = source.markup.runs[source.layout.characters[first].run];
  const float size = std::max(1.0f, std::round(source.layout.size * run.scale * pixels));
  const FontFacePtr face = TextFonts::Open(source.font, run.bold, size);
  const float outlineWidth = std::round(look.outlineWidth * pixels * 4) / 4;  // few widths make few faces
  const FontFacePtr outlined =
      outlineWidth > 0 ? TextFonts::Open(source.font, run.bold, size, outlineWidth) : nullptr;
  if (!face) return;

  const Color color = run.color ? run.color->WithAlpha(run.color->a * source.color.a) : source.color;
  const GradientArea gradient{{line.x * pixels, line.baseline * pixels - size * 0.75f,
                               std::max(1.0f, line.width * pixels), size * 0.75f}};
  const int softness = static_cast<int>(std::lround(look.shadowSoftness * pixels));
  const FontFacePtr caster =
      look.shadowColor.a > 0 ? TextFonts::Open(source.font, run.bold, size, outlineWidth, softness) : nullptr;
  const Vec2 shadowOffset = Vec2{look.shadowOffset.x, -look.shadowOffset.y} * pixels;

  for (size_t i = first; i < end; ++i) {
    const TextLayout::Character& character = source.layout.characters[i];
    if (character.blank) continue;
    const Vec2 pen = Vec2{character.x, line.baseline} * pixels;
    if (character.sprite >= 0) {
      const Rect place{pen.x, pen.y - size * 0.86f, character.advance * pixels, size};
      const TexturePtr picture =
          source.sprites.Load(*source.sprites.Find(source.markup.sprites[character.sprite]), place.Size());
      Quad quad{.rect = place};
      quad.SetColor(Color::White(source.color.a));
      if (picture) Add(Pictures, picture, quad);
      continue;
    }
    if (caster) {
      const Glyph& shadow = caster->Find(character.code);
      const Color tint = look.shadowColor.WithAlpha(look.shadowColor.a * color.a);
      Add(Shadow, shadow.atlas, QuadOf(shadow, pen + shadowOffset, tint));
    }
    if (outlined) {
      const Glyph& glyph = outlined->Find(character.code);
      Add(Outline, glyph.atlas,
          QuadOf(glyph, pen, look.outlineColor.WithAlpha(look.outlineColor.a * color.a)));
    }
    const Glyph& glyph = face->Find(character.code);
    Quad quad = QuadOf(glyph, pen, color);
    if (look.gradient) gradient.Color(quad, *look.gradient);
    Add(Letters, glyph.atlas, quad);
  }

  // The white space at the end of a line hangs over: no underline there.
  const auto& all = source.layout.characters;
  if (end == line.end) {
    while (end > first && all[end - 1].blank) --end;
  }
  if (run.underlined && end > first) {
    const auto& last = all[end - 1];
    const float left = source.layout.characters[first].x * pixels;
    Quad quad{.rect = {left, std::round(line.baseline * pixels + size * 0.1f),
                       (last.x + last.advance) * pixels - left, std::max(1.0f, std::round(size / 16))}};
    quad.SetColor(color);
    Add(Letters, nullptr, quad);
  }
}

void TextPainter::Add(Layer layer, const TexturePtr& texture, const Quad& quad) {
  if (quad.rect.Empty()) return;
  auto& batches = layers[layer];
  auto batch =
      std::find_if(batches.begin(), batches.end(), [&](const Batch& one) { return one.texture == texture; });
  if (batch == batches.end()) batch = batches.insert(batch, {texture, {}});
  batch->quads.push_back(quad);
}

void TextPainter::Draw(const DrawContext& context, Vec2 origin) const {
  Paint paint = context.MakePaint();
  paint.transform = paint.transform * Matrix::Move(origin) * Matrix::Scale({1 / pixels, 1 / pixels});
  paint.snap = true;
  for (const auto& layer : layers) {
    for (const Batch& batch : layer) {
      paint.texture = batch.texture;
      context.list.AddQuads(paint, batch.quads);
    }
  }
}
