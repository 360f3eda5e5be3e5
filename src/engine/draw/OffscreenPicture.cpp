/*
 * Plans an area's tiles once, then fingerprints or paints them; asking for the fingerprint paints
 * no tile.
 */
#include "engine/draw/OffscreenPicture.h"

#include "engine/draw/Hash.h"

namespace {
// Rounds up to keep a started pixel, and gives an empty area one.
int Pixels(float length) { return std::max(1, static_cast<int>(std::ceil(length))); }
}  // namespace

// The order of the members matters: the plan uses the backdrops, and the grid the plan.
OffscreenPicture::OffscreenPicture(const DisplayList& list, const Rect& area, float scale)
    : plan(list, list.commands.size(), Matrix::Scale({scale, scale}) * Matrix::Move(-area.Position()),
           Pixels(area.width * scale), Pixels(area.height * scale),
           backdrops.Prepare(list, area, Color::Clear())),
      grid(plan) {}

uint64_t OffscreenPicture::Hash() const {
  ::Hash hash;
  hash.AddBytes(plan.screen);
  for (const TileGrid::Tile& tile : grid.Tiles()) hash.Add(tile.hash);
  return hash.Value();
}

TexturePtr OffscreenPicture::Draw() const {
  TexturePtr picture = Texture::Create(plan.screen.right, plan.screen.bottom);
  grid.Paint(picture->Pixels(), 0);
  picture->Changed();
  return picture;
}
