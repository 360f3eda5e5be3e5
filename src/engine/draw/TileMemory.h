#pragma once
#include "engine/draw/TilePainter.h"

// Paints a tile, and remembers what it can use again. While something moves, what rests below and above it is
// kept as two pictures: only what lies between them is painted anew. A group that fades is one picture, too.
class TileMemory {
 public:
  using Pieces = std::span<const TilePainter::Piece>;

  // Back to front, over `background`.
  void Paint(const FramePlan& plan, Pieces pieces, uint32_t background, const TilePixels& frame);

 private:
  // A piece, or several that fade together.
  struct Layer {
    Pieces pieces;
    float opacity;
    uint64_t hash;
  };
  using Layers = std::span<const Layer>;
  struct Picture {
    uint64_t hash = 0;  // of what is in it; 0 for none
    std::unique_ptr<uint32_t[]> pixels;
    PixelRect drawn;      // nothing lies outside
    bool opaque = false;  // all of it
  };

  std::vector<Layer> LayersOf(Pieces pieces) const;
  static size_t BelowFading(Layers layers);
  size_t RestingAbove(Layers layers) const;
  bool KeepAbove(const FramePlan& plan, Layers top, const PixelRect& place);
  void PaintLayer(const FramePlan& plan, const Layer& layer, const TilePixels& frame);

  std::vector<uint64_t> shown;  // hashes of the last picture's layers
  Picture below, above, fading;
  size_t fadingCount = 0;    // pieces in it
  uint64_t restedAbove = 0;  // hash of the layers that did the last time
};
