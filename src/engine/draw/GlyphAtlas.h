#pragma once
#include <vector>

#include "engine/draw/Texture.h"

// Packs glyph pictures into a few large textures, row by row.
class GlyphAtlas {
 public:
  struct Place {
    TexturePtr texture;
    int x, y;
  };

  Place Reserve(int width, int height);

 private:
  static constexpr int Side = 1024;

  TexturePtr texture;
  int x = 0, y = 0, rowHeight = 0;
};
