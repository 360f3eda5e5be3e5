#pragma once
#include <vector>

#include "engine/draw/FramePlan.h"
#include "engine/draw/Rasterizer.h"

// What a plan shows in one tile.
struct TileContent {
  Rasterizer::Tile tile;
  uint64_t hash = 0;  // changes with anything that shows here
  size_t first = 0;   // the command to start with: it hides all before it
};

// The tiles that make up a plan's picture, row by row.
std::vector<TileContent> TileContents(const FramePlan& plan);

// Draws these tiles of a picture, several at once.
void PaintTiles(const FramePlan& plan, uint32_t* pixels, const std::vector<TileContent>& tiles,
                uint32_t background);
