#pragma once
#include "engine/draw/TilePainter.h"

// While something moves in a tile, what rests below and above it is kept as two pictures: only what lies
// between them is painted anew.
class TileMemory {
 public:
  // Back to front, over `background`.
  void Paint(const FramePlan& plan, std::span<const TilePainter::Piece> pieces, uint32_t background,
             const TilePixels& frame);

 private:
  using Pieces = std::span<const TilePainter::Piece>;
  struct Picture {
    uint64_t hash = 0;  // of the pieces in it; 0 for none
    std::vector<uint32_t> pixels;
  };

  size_t RestingAbove(Pieces pieces) const;
  bool KeepAbove(const FramePlan& plan, Pieces top, const PixelRect& place);

  std::vector<uint64_t> shown;  // hashes of the last picture's pieces
  Picture below, above;
  PixelRect drawnAbove;      // nothing of it lies outside
  bool hidesAll = false;     // the picture above, what lies below
  uint64_t restedAbove = 0;  // hash of the pieces that did the last time
};
