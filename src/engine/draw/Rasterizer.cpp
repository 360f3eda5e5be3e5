#include "engine/draw/Rasterizer.h"

#include "engine/draw/Backdrops.h"
#include "engine/draw/Hash.h"
#include "engine/draw/OffscreenPicture.h"
#include "engine/draw/TileGrid.h"

struct Rasterizer::Memory {
  Backdrops backdrops;
  std::vector<uint64_t> shown;  // what each tile was drawn from
  std::vector<Tile> changed;
  int width = 0, height = 0;
};

Rasterizer::Rasterizer() : memory(std::make_unique<Memory>()) {}
Rasterizer::~Rasterizer() = default;

void Rasterizer::Forget() { memory->shown.clear(); }

const std::vector<Rasterizer::Tile>& Rasterizer::Draw(const DisplayList& list, FrameBuffer& frame,
                                                      const Color& background) {
  Memory& last = *memory;
  if (last.width != frame.width || last.height != frame.height) Forget();
  last.width = frame.width;
  last.height = frame.height;

  Rect screen{0, 0, static_cast<float>(frame.width), static_cast<float>(frame.height)};
  Color ground = background.WithAlpha(1);
  FramePlan plan(list, list.commands.size(), {}, frame.width, frame.height,
                 last.backdrops.Prepare(list, screen, ground));
  const TileGrid grid(plan);
  const auto& tiles = grid.Tiles();
  std::vector<int> stale;
  bool everything = last.shown.empty();
  last.shown.resize(tiles.size());
  last.changed.clear();
  for (size_t i = 0; i < tiles.size(); i++) {
    Hash hash;
    hash.Add(tiles[i].hash);
    hash.AddBytes(ground);
    if (!everything && hash.Value() == last.shown[i]) continue;
    last.shown[i] = hash.Value();
    last.changed.push_back(tiles[i].place);
    stale.push_back(static_cast<int>(i));
  }
  grid.Paint(frame.pixels.data(), stale, ground.Premultiplied());
  return last.changed;
}

TexturePtr Rasterizer::Render(const DisplayList& list, const Rect& area, float scale) {
  return OffscreenPicture(list, area, scale).Draw();
}
