#pragma once
#include "engine/draw/ConvexArea.h"
#include "engine/draw/FramePlan.h"
#include "engine/draw/Spans.h"

// Draws a plan's commands into one part of a picture.
class TilePainter {
 public:
  // `pixels` is the whole picture's first pixel.
  TilePainter(const FramePlan& plan, uint32_t* pixels, int pixelsPerRow, const PixelRect& tile)
      : plan(plan), pixels(pixels), pixelsPerRow(pixelsPerRow), tile(tile) {}

  // Of the command's quads only these. What hides all that lies below needn't be mixed with it.
  void Paint(const FramePlan::Command& command, std::span<const Quad> quads, bool hides);

 private:
  using Command = FramePlan::Command;

  // A flat piece of a picture: its outline on the screen and how colours and texture spread over it.
  struct Facet {
    ConvexArea area;
    Matrix toUnit;  // screen to the piece's own 0 to 1 square
    Matrix toUv;
    std::array<Color, 4> colors;
  };

  void PaintQuad(const Command& command, const Quad& quad);
  bool CopyQuad(const Command& command, const Quad& quad);
  void PaintMesh(const Command& command);
  void PaintTriangle(const Command& command, uint32_t firstIndex);
  void PaintFacet(const Command& command, const Facet& facet);
  void PaintShape(const Command& command);
  // Masks the row and mixes it into the picture.
  void Finish(const Command& command, int x, int y, int count, uint32_t* source);
  void MaskRow(int mask, int x, int y, int count, uint32_t* source);

  const FramePlan& plan;
  uint32_t* pixels;
  int pixelsPerRow;
  PixelRect tile;
  PixelRect part;      // of the tile that the current command may touch
  bool hides = false;  // the current command, all below
};
