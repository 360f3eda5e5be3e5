#include "engine/draw/TileGrid.h"

#include <bit>

#include "engine/draw/Hash.h"
#include "engine/draw/TileMemory.h"
#include "engine/draw/Workers.h"

namespace {
constexpr int Size = Rasterizer::TileSize;

PixelRect PixelsOf(const Rasterizer::Tile& tile) {
  return {tile.x, tile.y, tile.x + tile.width, tile.y + tile.height};
}

uint64_t Joined(uint64_t first, uint64_t second) {
  Hash hash;
  hash.Add(first);
  hash.Add(second);
  return hash.Value();
}
}  // namespace

TileGrid::TileGrid(const FramePlan& plan) : plan(plan), columns((plan.screen.right + Size - 1) / Size) {
  const PixelRect& screen = plan.screen;
  for (int y = 0; y < screen.bottom; y += Size) {
    for (int x = 0; x < screen.right; x += Size) {
      tiles.push_back({{x, y, std::min(Size, screen.right - x), std::min(Size, screen.bottom - y)}});
    }
  }
  for (uint32_t i = 0; i < plan.commands.size(); i++) {
    const FramePlan::Command& command = plan.commands[i];
    const auto quads = static_cast<uint32_t>(command.quads.size());
    quads > 1 ? AddQuads(i) : Add(command.bounds, {i, 0, quads, -1}, command.hash);
  }
}

// Letters and particles: a tile cares only for those in it.
void TileGrid::AddQuads(uint32_t index) {
  const FramePlan::Command& command = plan.commands[index];
  for (uint32_t i = 0; i < command.quads.size(); i++) {
    const Quad& quad = command.quads[i];
    if (quad.rect.Empty()) continue;
    Hash hash;
    hash.Add(command.hash);
    AddQuad(hash, quad);
    const PixelRect area = PixelRect::Touched(command.toScreen.Bounds(quad.rect).Grown(1));
    Add(area.Intersection(command.bounds), {index, i, i + 1, -1}, hash.Value());
  }
}

void TileGrid::Add(const PixelRect& area, Piece piece, uint64_t added) {
  const FramePlan::Command& command = plan.commands[piece.command];
  const PixelRect& clip = command.clip;
  for (int row = area.top / Size; row * Size < area.bottom; row++) {
    for (int column = area.left / Size; column * Size < area.right; column++) {
      Tile& tile = tiles[static_cast<size_t>(row) * columns + column];
      const PixelRect place = PixelsOf(tile.place);
      const FramePlan::Cover cover = plan.CoverOf(command, place);
      if (cover == FramePlan::Cover::Nothing) continue;
      piece.hides = cover == FramePlan::Cover::Hides;
      if (command.opacity != tile.opacity) {
        tile.opacity = command.opacity;
        tile.beneath = tile.last;
        tile.hashBeneath = tile.hashWhole = tile.hash;
      }
      if (piece.hides) {
        const bool all = tile.opacity == 1 || tile.beneath < 0;
        tile.hash = all ? 0 : tile.hashBeneath;
        tile.last = all ? -1 : tile.beneath;
        tile.hashWhole = 0;
      }
      Hash own;
      own.Add(added);
      if (!clip.Holds(place)) own.AddBytes(clip.Intersection(place));
      piece.hash = own.Value();
      tile.hash = Joined(Joined(tile.hash, piece.hash), std::bit_cast<uint32_t>(tile.opacity));
      if (tile.opacity < 1)
        tile.hashWhole = Joined(Joined(tile.hashWhole, piece.hash), std::bit_cast<uint32_t>(1.0f));

      Piece* last = tile.last < 0 ? nullptr : &pieces[tile.last];
      if (last && last->command == piece.command && last->endQuad == piece.firstQuad) {
        last->endQuad = piece.endQuad;
        last->hash = Joined(last->hash, piece.hash);
        continue;
      }
      const int index = static_cast<int>(pieces.size());
      (last ? last->next : tile.first) = index;
      tile.last = index;
      pieces.push_back(piece);
    }
  }
}

void TileGrid::Paint(uint32_t* pixels, const std::vector<int>& indexes, uint32_t background,
                     std::vector<TileMemory>& memories) const {
  Workers::Shared().ForEach(static_cast<int>(indexes.size()), [&](int turn) {
    PaintTile(indexes[turn], pixels, background, memories[indexes[turn]]);
  });
}

void TileGrid::Paint(uint32_t* pixels, uint32_t background) const {
  Workers::Shared().ForEach(static_cast<int>(tiles.size()), [&](int index) {
    TileMemory none;
    PaintTile(index, pixels, background, none);
  });
}

void TileGrid::PaintTile(int index, uint32_t* pixels, uint32_t background, TileMemory& memory) const {
  const Tile& tile = tiles[index];
  std::vector<TilePainter::Piece> shown;
  for (int i = tile.first; i >= 0; i = pieces[i].next) {
    const Piece& piece = pieces[i];
    const FramePlan::Command& command = plan.commands[piece.command];
    shown.push_back({&command, command.quads.subspan(piece.firstQuad, piece.endQuad - piece.firstQuad),
                     piece.hash, piece.hides});
  }
  const int width = plan.screen.right;
  uint32_t* first = pixels + static_cast<size_t>(tile.place.y) * width + tile.place.x;
  memory.Paint(plan, shown, background, {PixelsOf(tile.place), first, width});
}
