#include "engine/draw/TileGrid.h"

#include <numeric>

#include "engine/draw/Hash.h"
#include "engine/draw/TilePainter.h"
#include "engine/draw/Workers.h"

namespace {
constexpr int Size = Rasterizer::TileSize;

PixelRect PixelsOf(const Rasterizer::Tile& tile) {
  return {tile.x, tile.y, tile.x + tile.width, tile.y + tile.height};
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
      if (piece.hides) {
        tile.hash = 0;
        tile.first = tile.last = -1;
      }
      Hash hash;
      hash.Add(tile.hash);
      hash.Add(added);
      if (!clip.Holds(place)) hash.AddBytes(clip.Intersection(place));
      tile.hash = piece.hash = hash.Value();

      Piece* last = tile.last < 0 ? nullptr : &pieces[tile.last];
      if (last && last->command == piece.command && last->endQuad == piece.firstQuad) {
        last->endQuad = piece.endQuad;
        last->hash = piece.hash;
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
                     Grounds* grounds) const {
  const auto pixelsPerRow = static_cast<size_t>(plan.screen.right);
  Workers::Shared().ForEach(static_cast<int>(indexes.size()), [&](int turn) {
    const Tile& tile = tiles[indexes[turn]];
    const PixelRect part = PixelsOf(tile.place);
    const auto copy = [&](const uint32_t* from, uint32_t* to) {
      for (int y = part.top; y < part.bottom; y++) {
        const size_t row = static_cast<size_t>(y) * pixelsPerRow;
        std::copy(from + row + part.left, from + row + part.right, to + row + part.left);
      }
    };
    int first = tile.first, resting = -1;  // the topmost piece below which nothing changed
    bool copied = false;
    Grounds::Ground none, &ground = grounds ? grounds->tiles[indexes[turn]] : none;
    if (grounds) {
      const std::vector<uint64_t> before = std::exchange(ground.drawn, {});
      for (int i = tile.first; i >= 0; i = pieces[i].next) {
        const uint64_t hash = pieces[i].hash;
        const size_t place = ground.drawn.size();
        if (place < before.size() && before[place] == hash) resting = i;
        ground.drawn.push_back(hash);
        if (hash != ground.copied) continue;
        first = pieces[i].next;
        copied = true;
      }
    }
    if (copied) {
      copy(grounds->copies.pixels.data(), pixels);
    } else if (first < 0 || !pieces[first].hides) {
      for (int y = part.top; y < part.bottom; y++)
        std::fill_n(pixels + static_cast<size_t>(y) * pixelsPerRow + part.left, part.right - part.left,
                    background);
    }
    TilePainter painter(plan, pixels, plan.screen.right, part);
    for (int i = first; i >= 0; i = pieces[i].next) {
      const Piece& piece = pieces[i];
      const FramePlan::Command& command = plan.commands[piece.command];
      painter.Paint(command, command.quads.subspan(piece.firstQuad, piece.endQuad - piece.firstQuad),
                    piece.hides);
      if (i != resting) continue;
      copy(pixels, grounds->copies.pixels.data());
      ground.copied = piece.hash;
    }
  });
}

void TileGrid::Paint(uint32_t* pixels, uint32_t background) const {
  std::vector<int> all(tiles.size());
  std::iota(all.begin(), all.end(), 0);
  Paint(pixels, all, background);
}
