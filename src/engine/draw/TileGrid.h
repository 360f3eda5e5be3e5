#pragma once
#include "engine/draw/FramePlan.h"
#include "engine/draw/Rasterizer.h"

// Shares a plan's picture out into tiles, row by row, and knows what shows in each.
class TileGrid {
 public:
  // A command, or some neighbouring quads of it.
  struct Piece {
    uint32_t command, firstQuad, endQuad;
    int next;            // above it in the same tile; -1 for none
    uint64_t hash = 0;   // of all that shows up to here
    bool hides = false;  // all that lies below
  };
  struct Tile {
    Rasterizer::Tile place;
    uint64_t hash = 0;          // changes with anything that shows here
    int first = -1, last = -1;  // pieces, back to front; the first may hide what lies below
  };
  // Copies of what lies lowest in each tile and rests, while something above it moves: from there the next
  // picture goes on.
  struct Grounds {
    struct Ground {
      std::vector<uint64_t> drawn;  // hashes of the pieces of the last picture
      uint64_t copied = 0;          // that of the topmost one in the copy
    };
    std::vector<Ground> tiles;
    FrameBuffer copies;
  };

  explicit TileGrid(const FramePlan& plan);

  const std::vector<Tile>& Tiles() const { return tiles; }
  // Draws these tiles, or all, several at once; `pixels` is the whole picture.
  void Paint(uint32_t* pixels, const std::vector<int>& indexes, uint32_t background,
             Grounds* grounds = nullptr) const;
  void Paint(uint32_t* pixels, uint32_t background) const;

 private:
  void AddQuads(uint32_t command);
  void Add(const PixelRect& area, Piece piece, uint64_t hash);

  const FramePlan& plan;
  int columns;
  std::vector<Tile> tiles;
  std::vector<Piece> pieces;
};
