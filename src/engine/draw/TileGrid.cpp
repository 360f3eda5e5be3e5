#include "engine/draw/TileGrid.h"

#include "engine/draw/Hash.h"
#include "engine/draw/TilePainter.h"
#include "engine/draw/Workers.h"

namespace {
PixelRect PixelsOf(const Rasterizer::Tile& tile) {
  return {tile.x, tile.y, tile.x + tile.width, tile.y + tile.height};
}
}  // namespace

std::vector<TileContent> TileContents(const FramePlan& plan) {
  constexpr int Size = Rasterizer::TileSize;
  const PixelRect& screen = plan.screen;
  std::vector<TileContent> contents;
  for (int y = 0; y < screen.bottom; y += Size) {
    for (int x = 0; x < screen.right; x += Size) {
      contents.push_back({{x, y, std::min(Size, screen.right - x), std::min(Size, screen.bottom - y)}});
    }
  }
  int columns = (screen.right + Size - 1) / Size;
  for (size_t i = 0; i < plan.commands.size(); i++) {
    const FramePlan::Command& command = plan.commands[i];
    for (int row = command.bounds.top / Size; row * Size < command.bounds.bottom; row++) {
      for (int column = command.bounds.left / Size; column * Size < command.bounds.right; column++) {
        TileContent& content = contents[static_cast<size_t>(row) * columns + column];
        if (command.solid.Holds(PixelsOf(content.tile))) {
          content.hash = 0;
          content.first = i;
        }
        Hash hash;
        hash.Add(content.hash);
        hash.Add(command.hash);
        content.hash = hash.Value();
      }
    }
  }
  return contents;
}

void PaintTiles(const FramePlan& plan, uint32_t* pixels, const std::vector<TileContent>& tiles,
                uint32_t background) {
  int pixelsPerRow = plan.screen.right;
  Workers::Shared().ForEach(static_cast<int>(tiles.size()), [&](int index) {
    PixelRect part = PixelsOf(tiles[index].tile);
    for (int y = part.top; y < part.bottom; y++) {
      std::fill_n(pixels + static_cast<size_t>(y) * pixelsPerRow + part.left, part.right - part.left,
                  background);
    }
    TilePainter(plan, pixels, pixelsPerRow, part).Paint(tiles[index].first);
  });
}
