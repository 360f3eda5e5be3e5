/*
 * Compares each tile's hash with the one it was last drawn from and paints those that differ. Both
 * ways of drawing share one loop: without a time limit it goes through all tiles, putting off some
 * whose change can hardly be seen; with one it paints in batches and stops when time is up. What
 * the tiles show and where to go on is kept between calls, so a frame buffer must keep its pixels
 * too.
 */
#include "engine/draw/Rasterizer.h"

#include "engine/draw/Backdrops.h"
#include "engine/draw/OffscreenPicture.h"
#include "engine/draw/TileGrid.h"
#include "engine/draw/TileMemory.h"

struct Rasterizer::Memory {
  Backdrops backdrops;
  std::vector<std::optional<uint64_t>> shown;  // what each tile was drawn from
  std::vector<TileMemory> tiles;
  int width = 0, height = 0;
  std::vector<Tile> changed;
  Color background;
  size_t next = 0;  // tile
};

Rasterizer::Rasterizer() : memory(std::make_unique<Memory>()) {}
Rasterizer::~Rasterizer() = default;

void Rasterizer::Forget() {
  memory->shown.clear();
  memory->tiles.clear();
}

const std::vector<Rasterizer::Tile>& Rasterizer::Draw(const DisplayList& list, FrameBuffer& frame,
                                                      const Color& background) {
  DrawTiles(list, frame, background, std::nullopt);
  return memory->changed;
}

bool Rasterizer::DrawSome(const DisplayList& list, FrameBuffer& frame, double seconds) {
  return DrawTiles(list, frame, Color::Black(), seconds);
}

bool Rasterizer::DrawTiles(const DisplayList& list, FrameBuffer& frame, const Color& background,
                           std::optional<double> seconds) {
  constexpr size_t atOnce = 24;  // tiles, between two looks at the clock
  // What isn't seen yet is made ready tile by tile, so that it doesn't halt the game when it fades in, or
  // when what hides it fades out.
  constexpr int mostUnseen = 120;
  Memory& last = *memory;
  const bool resized = last.width != frame.width || last.height != frame.height;
  const Color ground = background.WithAlpha(1);
  if (resized || last.background != ground) Forget();
  last.background = ground;
  last.width = frame.width;
  last.height = frame.height;

  Rect screen{0, 0, static_cast<float>(frame.width), static_cast<float>(frame.height)};
  FramePlan plan(list, list.commands.size(), {}, frame.width, frame.height,
                 last.backdrops.Prepare(list, screen, ground, seconds ? 0 : patience));
  const TileGrid grid(plan);
  const auto& tiles = grid.Tiles();
  std::vector<int> stale;
  // After Forget the entries are empty and equal no hash, so every tile is drawn.
  last.shown.resize(tiles.size());
  last.tiles.resize(tiles.size());
  last.changed.clear();
  // The clock starts after planning, so the limit covers the painting alone.
  const auto start = std::chrono::steady_clock::now();
  const auto late = [&] {
    return seconds &&
           std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() > *seconds;
  };
  const auto paint = [&] {
    // The exchange leaves an empty batch behind for the tiles that follow.
    grid.Paint(frame.pixels.data(), std::exchange(stale, {}), ground.Premultiplied(), last.tiles);
  };
  // On from where the last call ended, so that none waits for ever behind those that move.
  const size_t first = last.next;
  int unseenTiles = 0;
  for (size_t turn = 0; turn < tiles.size(); turn++) {
    const size_t i = (first + turn) % tiles.size();
    if (last.shown[i] == tiles[i].hash) continue;
    const float opacity = tiles[i].opacity;
    // Nearly clear and still showing what lies beneath, or nearly opaque and already showing the
    // whole.
    const bool looksTheSame =
        (opacity < FramePlan::unseen && last.shown[i] == tiles[i].hashBeneath) ||
        (opacity > 1 - FramePlan::unseen && opacity < 1 && last.shown[i] == tiles[i].hashWhole);
    // The first 120 such tiles are drawn now. Later ones keep their old hash, so the next call
    // finds them again.
    if (!seconds && looksTheSame && ++unseenTiles > mostUnseen) continue;
    // Looks at the clock before this tile is marked as shown: on an early return all marked tiles
    // have been painted, and this one is still due. A call thus paints at least 24 tiles if that
    // many are due, however short the time.
    if (seconds && stale.size() == atOnce) {
      paint();
      if (late()) return false;
    }
    last.shown[i] = tiles[i].hash;
    last.changed.push_back(tiles[i].place);
    stale.push_back(static_cast<int>(i));
    last.next = i + 1;
  }
  // Paints the last batch, which without a time limit is the only one.
  paint();
  return true;
}

TexturePtr Rasterizer::Render(const DisplayList& list, const Rect& area, float scale) {
  return OffscreenPicture(list, area, scale).Draw();
}
