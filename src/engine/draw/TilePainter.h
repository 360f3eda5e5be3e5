#pragma once
#include "engine/draw/ConvexArea.h"
#include "engine/draw/FramePlan.h"
#include "engine/draw/Spans.h"

// Where the pixels of a part of the screen lie in memory.
struct TilePixels {
  PixelRect place;
  uint32_t* first;
  int perRow;

  uint32_t* At(int x, int y) const {
    return first + static_cast<ptrdiff_t>(y - place.top) * perRow + (x - place.left);
  }
};

// Draws a plan's commands into one part of a picture.
class TilePainter {
 public:
  // What of a command shows in a tile.
  struct Piece {
    const FramePlan::Command* command;
    std::span<const Quad> quads;
    uint64_t hash;  // of what it looks like there, but for the opacity of its group
    bool hides;     // all that lies below: it needn't be mixed with it
  };

  TilePainter(const FramePlan& plan, const TilePixels& pixels) : plan(plan), pixels(pixels) {}

  void Paint(const Piece& piece);
  void PaintWhole(const Piece& piece);  // as if its group didn't fade

 private:
  using Command = FramePlan::Command;

  // A flat piece of a picture: its outline on the screen and how colours and texture spread over it.
  struct Facet {
    ConvexArea area;
    Matrix toUnit;  // screen to the piece's own 0 to 1 square
    Matrix toUv;
    std::array<Color, 4> colors;
  };

  void PaintPiece(const Piece& piece);
  void PaintQuad(const Command& command, const Quad& quad);
  bool CopyQuad(const Command& command, const Quad& quad);
  void PaintMesh(const Command& command);
  void PaintTriangle(const Command& command, uint32_t firstIndex);
  void PaintFacet(const Command& command, const Facet& facet);
  void PaintShape(const Command& command);
  void Finish(const Command& command, int x, int y, int count, uint32_t* source);  // masks and mixes it
  void Mix(const Command& command, int x, int y, int count, const uint32_t* source);
  void MaskRow(int mask, int x, int y, int count, uint32_t* source);

  const FramePlan& plan;
  const TilePixels pixels;
  float opacity = 1;   // of the current command
  PixelRect part;      // of the tile that the current command may touch
  bool hides = false;  // the current command, all below
};
