#pragma once
#include "engine/draw/FramePlan.h"
#include "engine/draw/Rasterizer.h"

class TileMemory;

// Shares a plan's picture out into tiles, row by row, and knows what shows in each.
class TileGrid {
 public:
  // A command, or some neighbouring quads of it.
  struct Piece {
    uint32_t command, firstQuad, endQuad;
    int next;            // above it in the same tile; -1 for none
    uint64_t hash = 0;   // of what it looks like here
    bool hides = false;  // all that lies below, in a group that fades all of that
  };
  struct Tile {
    Rasterizer::Tile place;
    uint64_t hash = 0;          // changes with anything that shows here
    int first = -1, last = -1;  // pieces, back to front; the first may hide what lies below
    float opacity = 1;          // of the topmost group
    int beneath = -1;           // that group, the last piece, and the hash up to there
    uint64_t hashBeneath = 0;
    uint64_t hashWhole = 0;  // what the hash would be if that group didn't fade
  };
  explicit TileGrid(const FramePlan& plan);

  const std::vector<Tile>& Tiles() const { return tiles; }
  // Draws these tiles, several at once; `pixels` is the whole picture. There is a memory for each tile.
  void Paint(uint32_t* pixels, const std::vector<int>& indexes, uint32_t background,
             std::vector<TileMemory>& memories) const;
  void Paint(uint32_t* pixels, uint32_t background) const;  // all of them

 private:
  void AddQuads(uint32_t command);
  void Add(const PixelRect& area, Piece piece, uint64_t hash);
  void PaintTile(int index, uint32_t* pixels, uint32_t background, TileMemory& memory) const;

  const FramePlan& plan;
  int columns;
  std::vector<Tile> tiles;
  std::vector<Piece> pieces;
};
