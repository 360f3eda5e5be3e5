#pragma once
#include "engine/draw/Backdrops.h"
#include "engine/draw/TileGrid.h"

// A part of a display list made ready to be drawn into a texture with transparent ground. The list must
// outlive it.
class OffscreenPicture {
 public:
  OffscreenPicture(const DisplayList& list, const Rect& area, float scale = 1);

  uint64_t Hash() const;  // the same for all that look the same
  TexturePtr Draw() const;

 private:
  Backdrops backdrops;
  FramePlan plan;
  TileGrid grid;
};
