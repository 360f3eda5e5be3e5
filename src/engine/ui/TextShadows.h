#pragma once
#include <map>
#include <tuple>

#include "engine/draw/Font.h"
#include "engine/draw/GlyphAtlas.h"

// Blurred copies of glyphs, for soft shadows and glows. Drawn once and kept.
class TextShadows {
 public:
  // A glyph of `face` blurred over `radius` pixels.
  const Glyph& Find(const FontFacePtr& face, char32_t character, int radius);

 private:
  Glyph Blur(const Glyph& glyph, int radius);

  std::map<std::tuple<FontFacePtr, char32_t, int>, Glyph> glyphs;
  GlyphAtlas atlas;
};
