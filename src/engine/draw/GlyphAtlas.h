#pragma once
#include "engine/draw/Texture.h"

// Packs glyph pictures into as few textures as it can, row by row.
class GlyphAtlas {
 public:
  struct Place {
    TexturePtr texture;
    int x, y;
  };

  explicit GlyphAtlas(int side) : side(side) {}
  Place Reserve(int width, int height);
  size_t Pixels() const { return pixels; }  // of all its textures

 private:
  const int side;
  TexturePtr texture;
  int x = 0, y = 0, rowHeight = 0;
  size_t pixels = 0;
};
