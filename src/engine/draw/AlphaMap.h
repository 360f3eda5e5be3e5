#pragma once
#include <cstdint>
#include <vector>

#include "engine/draw/PixelRect.h"
#include "engine/draw/Texture.h"

// Where a picture is clear and where it is opaque, in squares: what nobody sees needn't be drawn.
class AlphaMap {
 public:
  enum class Alpha : uint8_t { Clear, Mixed, Opaque };

  explicit AlphaMap(const Texture& picture);
  // Of a part of the picture, 0 to 1, with the pixels beside it that mix in when it is read from `level`. May
  // say mixed for what is not.
  Alpha Within(const Rect& uv, const Texture::Level& level) const;

 private:
  static constexpr int Side = 16;  // pixels

  int width, height, columns;
  std::vector<Alpha> squares;  // row by row
};
