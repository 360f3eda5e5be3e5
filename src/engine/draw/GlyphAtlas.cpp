#include "engine/draw/GlyphAtlas.h"

GlyphAtlas::Place GlyphAtlas::Reserve(int width, int height) {
  if (width > Side || height > Side) return {Texture::Create(width, height), 0, 0};
  if (x + width > Side) {
    x = 0;
    y += rowHeight;
    rowHeight = 0;
  }
  if (!texture || y + height > Side) {
    texture = Texture::Create(Side, Side);
    x = y = rowHeight = 0;
  }
  Place place{texture, x, y};
  x += width;
  rowHeight = std::max(rowHeight, height);
  return place;
}
