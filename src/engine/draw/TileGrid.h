#pragma once
#include <vector>

#include "engine/draw/FramePlan.h"
#include "engine/draw/Rasterizer.h"
#include "engine/draw/TilePainter.h"

std::vector<Rasterizer::Tile> TilesOf(int width, int height);

// Draws the plan into these tiles of a picture, several at once.
void PaintTiles(const FramePlan& plan, uint32_t* pixels, int pixelsPerRow,
                const std::vector<Rasterizer::Tile>& tiles, uint32_t background);
