#include "engine/draw/TileGrid.h"

#include "engine/draw/Workers.h"

std::vector<Rasterizer::Tile> TilesOf(int width, int height) {
  constexpr int Size = Rasterizer::TileSize;
  std::vector<Rasterizer::Tile> tiles;
  for (int y = 0; y < height; y += Size) {
    for (int x = 0; x < width; x += Size) {
      tiles.push_back({x, y, std::min(Size, width - x), std::min(Size, height - y)});
    }
  }
  return tiles;
}

void PaintTiles(const FramePlan& plan, uint32_t* pixels, int pixelsPerRow,
                const std::vector<Rasterizer::Tile>& tiles, uint32_t background) {
  Workers::Shared().ForEach(static_cast<int>(tiles.size()), [&](int index) {
    const Rasterizer::Tile& tile = tiles[index];
    PixelRect part{tile.x, tile.y, tile.x + tile.width, tile.y + tile.height};
    size_t first = 0;
    plan.HashOf(part, &first);
    for (int y = part.top; y < part.bottom; y++) {
      std::fill_n(pixels + static_cast<size_t>(y) * pixelsPerRow + part.left, tile.width, background);
    }
    TilePainter(plan, pixels, pixelsPerRow, part).Paint(first);
  });
}
