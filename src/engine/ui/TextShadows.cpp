#include "engine/ui/TextShadows.h"

#include "engine/draw/Blur.h"

namespace {
void Copy(const Texture& from, int fromX, int fromY, Texture& to, int toX, int toY, int width, int height) {
  for (int y = 0; y < height; ++y) {
    const uint32_t* row = from.Pixels() + static_cast<size_t>(fromY + y) * from.Width() + fromX;
    std::copy_n(row, width, &to.At(toX, toY + y));
  }
}
}  // namespace

const Glyph& TextShadows::Find(const FontFacePtr& face, char32_t character, int radius) {
  const auto [slot, isNew] = glyphs.try_emplace({face, character, radius});
  if (isNew) slot->second = Blur(face->Find(character), radius);
  return slot->second;
}

Glyph TextShadows::Blur(const Glyph& glyph, int radius) {
  Glyph blurred{.advance = glyph.advance};
  if (!glyph.atlas || glyph.rect.Empty()) return blurred;
  const int margin = radius * 3 / 2 + 2;  // as far as the blur reaches
  const auto whole = [](float value) { return static_cast<int>(std::lround(value)); };
  const int innerWidth = whole(glyph.rect.width), innerHeight = whole(glyph.rect.height);
  const auto atlasWidth = static_cast<float>(glyph.atlas->Width()),
             atlasHeight = static_cast<float>(glyph.atlas->Height());
  Texture picture(innerWidth + 2 * margin, innerHeight + 2 * margin);
  Copy(*glyph.atlas, whole(glyph.uv.x * atlasWidth), whole(glyph.uv.y * atlasHeight), picture, margin, margin,
       innerWidth, innerHeight);
  BlurPicture(picture, static_cast<float>(radius));

  const GlyphAtlas::Place place = atlas.Reserve(picture.Width(), picture.Height());
  Copy(picture, 0, 0, *place.texture, place.x, place.y, picture.Width(), picture.Height());
  place.texture->Extended();
  const auto pageWidth = static_cast<float>(place.texture->Width()),
             pageHeight = static_cast<float>(place.texture->Height());
  blurred.atlas = place.texture;
  blurred.rect = glyph.rect.Grown(static_cast<float>(margin));
  blurred.uv = {static_cast<float>(place.x) / pageWidth, static_cast<float>(place.y) / pageHeight,
                static_cast<float>(picture.Width()) / pageWidth,
                static_cast<float>(picture.Height()) / pageHeight};
  return blurred;
}
