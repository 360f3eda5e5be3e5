/*
 * Fills square textures with rows of places, left to right, each row as high as its tallest place.
 */
#include "engine/draw/GlyphAtlas.h"

GlyphAtlas::Place GlyphAtlas::Reserve(int width, int height) {
  if (width > side || height > side) {
    pixels += static_cast<size_t>(width) * height;
    return {Texture::Create(width, height), 0, 0};
  }
  if (x + width > side) {
    x = 0;
    y += rowHeight;
    rowHeight = 0;
  }
  // Moving on to a new texture gives up the room left in the old one.
  if (!texture || y + height > side) {
    texture = Texture::Create(side, side);
    pixels += static_cast<size_t>(side) * side;
    x = y = rowHeight = 0;
  }
  Place place{texture, x, y};
  x += width;
  rowHeight = std::max(rowHeight, height);
  return place;
}
