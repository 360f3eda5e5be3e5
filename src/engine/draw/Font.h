#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/draw/Geometry.h"
#include "engine/draw/Texture.h"

// One character ready to draw: put `rect`, moved to the pen on the baseline, on the screen with the part `uv`
// of the atlas. Text is white; colour it through the quad.
struct Glyph {
  float advance = 0;
  Rect rect;         // from the pen, y down; empty for a blank
  Rect uv;           // 0 to 1 within the atlas
  TexturePtr atlas;  // null for a blank
};

// A font file at one size in pixels, with an outline of one width (0 for the letters themselves), blurred
// over so many pixels. Text with an outline draws the outlined face's glyphs first and the plain ones over
// them at the same pens; its soft shadow is a blurred face's.
class FontFace {
 public:
  virtual ~FontFace() = default;

  virtual float Ascent() const = 0;                // from the baseline up, positive
  virtual float Descent() const = 0;               // from the baseline down, positive
  virtual float LineHeight() const = 0;            // from baseline to baseline
  virtual bool Has(char32_t character) const = 0;  // here or in a fallback
  // Falls back to other files, then to a box. The reference holds for the face's life.
  virtual const Glyph& Find(char32_t character) = 0;
  virtual float Advance(char32_t character) = 0;  // that of its glyph, which need not be drawn for it
  virtual float Kerning(char32_t left, char32_t right) = 0;  // add to the left one's advance
};
using FontFacePtr = std::shared_ptr<FontFace>;

class FontLibrary {
 public:
  virtual ~FontLibrary() = default;

  // Asking again is cheap. Faces that nobody holds are forgotten when they take too much room. Throws
  // std::runtime_error that names a missing or broken file.
  virtual FontFacePtr Open(const std::string& file, float pixels, float outline = 0, int softness = 0) = 0;
  // Files searched, in this order, for characters that a face lacks; for faces opened from now on.
  virtual void SetFallbacks(std::vector<std::string> files) = 0;

  static FontLibrary& Get();  // the installed one; throws std::logic_error before that
  static void Install(std::unique_ptr<FontLibrary> library);
};
