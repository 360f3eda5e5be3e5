/*
 * Declares a font face of one size, outline and softness that draws letters when they are first
 * asked for and keeps them. Faces share one FreeType library through FontShare, which closes it
 * when the last owner lets go.
 */
#pragma once
#include <unordered_map>
#include <vector>

#include "engine/draw/Font.h"
#include "engine/draw/GlyphAtlas.h"
#include "engine/platform/FontFile.h"

// What all faces use, and outlives them.
struct FontShare {
  FontShare();
  ~FontShare() { FT_Done_FreeType(library); }
  // A copy would close the same library a second time.
  FontShare(const FontShare&) = delete;
  FontShare& operator=(const FontShare&) = delete;

  FT_Library library = nullptr;
};

class OutlineFace : public FontFace {
 public:
  // The first of `sources` is the font itself, the others fill its gaps.
  OutlineFace(std::shared_ptr<FontShare> shared, std::vector<std::shared_ptr<FontFile>> sources, float pixels,
              float outline, int softness);

  float Ascent() const override { return ascent; }
  float Descent() const override { return descent; }
  float LineHeight() const override { return lineHeight; }
  bool Has(char32_t character) const override;
  const Glyph& Find(char32_t character) override;
  float Advance(char32_t character) override;
  float Kerning(char32_t left, char32_t right) override;

  static size_t PixelsOf(const OutlineFace& face) { return face.atlas.Pixels(); }

 private:
  Glyph Draw(char32_t character);
  FontFile& SourceOf(char32_t character) const;
  void Store(Glyph& glyph, const Texture& picture, int left, int top);

  // Members are destroyed from the last to the first, so this has to stand before `sources`.
  std::shared_ptr<FontShare> shared;  // outlives the files
  std::vector<std::shared_ptr<FontFile>> sources;
  float pixels, outline;
  int softness;
  // Its side is worked out from `pixels`, which therefore has to be declared earlier.
  GlyphAtlas atlas;
  float ascent, descent, lineHeight;
  // Find returns references into this map, so erasing an entry would break them.
  std::unordered_map<char32_t, Glyph> glyphs;
  std::unordered_map<char32_t, float> advances;
};
