/*
 * Turns characters into pictures in an atlas, at one size and with an optional outline and blur.
 * Find answers from a cache and runs Draw on a miss; Draw loads the letter, widens and blurs it,
 * and Store copies the result into the atlas and works out where it lies. Advance and Kerning
 * measure without drawing. They and Draw pick the font file through SourceOf, so a letter's width
 * and its picture come from the same file.
 */
#include "engine/platform/OutlineFace.h"

#include <bit>

#include "engine/draw/Blur.h"

#include FT_GLYPH_H
#include FT_STROKER_H

namespace {

// Room for the letters that a few texts use.
int AtlasSide(float pixels) {
  // Rounds six letter widths up to a power of two: 30 pixels give 180 and so 256, 10 give 64 and
  // are raised to 128, 100 give 1024 and are cut to 512.
  return std::clamp(static_cast<int>(std::bit_ceil(static_cast<unsigned>(pixels * 6))), 128, 512);
}

// White, with so much clear room on each side.
TexturePtr PictureOf(const FT_Bitmap& bitmap, int margin) {
  const int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
  TexturePtr picture = Texture::Create(width + 2 * margin, height + 2 * margin);
  for (int y = 0; y < height; y++) {
    const uint8_t* from = bitmap.buffer + y * bitmap.pitch;
    uint32_t* to = &picture->At(margin, margin + y);
    // The multiplication repeats the coverage byte in all four channels: 0x80 becomes 0x80808080,
    // which is half-clear white with its colour already multiplied by alpha.
    for (int x = 0; x < width; x++) to[x] = from[x] * 0x01010101u;
  }
  return picture;
}

}  // namespace

FontShare::FontShare() {
  if (FT_Init_FreeType(&library) != 0) throw std::runtime_error("can't start the font reader");
}

OutlineFace::OutlineFace(std::shared_ptr<FontShare> shared, std::vector<std::shared_ptr<FontFile>> sources,
                         float pixels, float outline, int softness)
    : shared(std::move(shared)),
      sources(std::move(sources)),
      pixels(std::max(1.0f, pixels)),
      outline(outline),
      softness(softness),
      atlas(AtlasSide(this->pixels)) {
  // `this->` matters here: the parameters of the same names have been moved from, or lack the
  // lower limit of 1 pixel. There must be at least one source.
  FT_Face face = this->sources[0]->At(this->pixels);
  // The file measures in units of its own: with 1000 to the em and 20 pixels the scale is 0.02,
  // and an ascender of 900 becomes 18 pixels. FreeType counts the descender as negative below the
  // baseline, so it is turned round.
  float scale = this->pixels / static_cast<float>(face->units_per_EM);
  ascent = static_cast<float>(face->ascender) * scale;
  descent = static_cast<float>(-face->descender) * scale;
  lineHeight = static_cast<float>(face->height) * scale;
}

bool OutlineFace::Has(char32_t character) const {
  return std::any_of(sources.begin(), sources.end(),
                     [&](const auto& source) { return source->Has(character); });
}

FontFile& OutlineFace::SourceOf(char32_t character) const {
  for (const auto& source : sources) {
    if (source->Has(character)) return *source;
  }
  // When no file has the character, the first one draws its sign for a missing letter.
  return *sources[0];
}

const Glyph& OutlineFace::Find(char32_t character) {
  auto known = glyphs.find(character);
  // An unordered_map keeps its elements in place when it grows, so references handed out earlier
  // stay valid. A glyph that couldn't be drawn is kept too, and isn't tried again.
  if (known == glyphs.end()) known = glyphs.emplace(character, Draw(character)).first;
  return known->second;
}

float OutlineFace::Advance(char32_t character) {
  // The 0 goes in first, so a character that fails to load keeps the width 0 and isn't loaded
  // again.
  const auto [known, isNew] = advances.try_emplace(character, 0.0f);
  if (isNew) {
    FT_Face face = SourceOf(character).At(pixels);
    if (FT_Load_Char(face, character, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) == 0)
      known->second = static_cast<float>(face->glyph->linearHoriAdvance) / 65536;
  }
  return known->second;
}

float OutlineFace::Kerning(char32_t left, char32_t right) {
  FontFile& source = SourceOf(left);
  // Pairs are known only within one file; letters from two files get no kerning.
  return &source == &SourceOf(right) ? source.Kerning(left, right) * pixels : 0;
}

Glyph OutlineFace::Draw(char32_t character) {
  Glyph glyph;
  FT_Face face = SourceOf(character).At(pixels);
  // Hinting only upwards: level letter tops, unchanged widths.
  if (FT_Load_Char(face, character, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0) return glyph;
  glyph.advance = static_cast<float>(face->glyph->linearHoriAdvance) / 65536;

  FT_Glyph drawn;
  // Takes a copy out of the face, which the steps below replace twice and FT_Done_Glyph frees at
  // the end.
  if (FT_Get_Glyph(face->glyph, &drawn) != 0) return glyph;
  if (outline > 0) {
    FT_Stroker stroker;
    if (FT_Stroker_New(shared->library, &stroker) == 0) {
      // FreeType wants the radius in 64ths of a pixel: 1.5 becomes 96.
      FT_Stroker_Set(stroker, std::lround(outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND,
                     0);
      // 0 asks for the outer border, 1 puts it in place of the old glyph. If that fails, the
      // letter is drawn without an outline.
      FT_Glyph_StrokeBorder(&drawn, stroker, 0, 1);
      FT_Stroker_Done(stroker);
    }
  }
  if (FT_Glyph_To_Bitmap(&drawn, FT_RENDER_MODE_NORMAL, nullptr, 1) == 0) {
    auto* picture = reinterpret_cast<FT_BitmapGlyph>(drawn);
    // A space has no pixels; it keeps its advance and takes no room in the atlas.
    if (picture->bitmap.width > 0 && picture->bitmap.rows > 0) {
      const int margin = softness > 0 ? softness * 3 / 2 + 2 : 0;  // as far as a blur reaches
      const TexturePtr drawing = PictureOf(picture->bitmap, margin);
      BlurPicture(*drawing, static_cast<float>(softness));
      // The clear margin moves the corner outwards, so the letter itself stays put: left 2 and top
      // 20 with a margin of 8 become -6 and 28.
      Store(glyph, *drawing, picture->left - margin, picture->top + margin);
    }
  }
  FT_Done_Glyph(drawn);
  return glyph;
}

void OutlineFace::Store(Glyph& glyph, const Texture& picture, int left, int top) {
  // One clear pixel belongs to the glyph on each side, a second keeps its neighbours away when text is
  // scaled.
  constexpr int Rim = 1, Gap = 2;
  const int width = picture.Width(), height = picture.Height();
  GlyphAtlas::Place place = atlas.Reserve(width + 2 * Gap, height + 2 * Gap);
  for (int y = 0; y < height; y++) {
    std::copy_n(picture.Pixels() + static_cast<size_t>(y) * width, width,
                &place.texture->At(place.x + Gap, place.y + Gap + y));
  }
  place.texture->Extended();

  glyph.atlas = place.texture;
  // `top` counts up from the baseline, the rectangle counts down. A picture of 20 x 30 at left 2
  // and top 20 gets the rectangle 1, -21, 22, 32, its rim included.
  glyph.rect = {static_cast<float>(left - Rim), static_cast<float>(-top - Rim),
                static_cast<float>(width + 2 * Rim), static_cast<float>(height + 2 * Rim)};
  auto atlasWidth = static_cast<float>(place.texture->Width());
  auto atlasHeight = static_cast<float>(place.texture->Height());
  // Covers the same pixels as the rectangle, rim included, as parts of the atlas: a place at x 100
  // in an atlas 256 wide begins at 101 / 256.
  glyph.uv = {static_cast<float>(place.x + Gap - Rim) / atlasWidth,
              static_cast<float>(place.y + Gap - Rim) / atlasHeight, glyph.rect.width / atlasWidth,
              glyph.rect.height / atlasHeight};
}
