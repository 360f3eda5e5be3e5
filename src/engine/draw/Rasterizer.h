#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/draw/DisplayList.h"
#include "engine/draw/FrameBuffer.h"

// Draws display lists. Keep one for each frame buffer: it remembers what every tile shows and draws only the
// tiles where that changed.
class Rasterizer {
 public:
  static constexpr int TileSize = 64;

  struct Tile {
    int x, y, width, height;  // pixels
  };

  Rasterizer();
  ~Rasterizer();

  // Draws the list over `background`; `frame` must be the one of the last call, or Forget comes first. The
  // answer is the tiles that were drawn anew: empty when nothing changed.
  const std::vector<Tile>& Draw(const DisplayList& list, FrameBuffer& frame,
                                const Color& background = Color::Black());
  // Over black, and only as many tiles as there is time for: the others come with the next calls. True when
  // none is left.
  bool DrawSome(const DisplayList& list, FrameBuffer& frame, double seconds);
  void Forget();  // the next Draw draws everything

  // For how many calls of Draw a backdrop may show what lay beneath it while something moves there.
  int patience = 0;

  // A picture of `area` of the list with transparent ground, `scale` pixels for one of the list's.
  static TexturePtr Render(const DisplayList& list, const Rect& area, float scale = 1);

 private:
  struct Memory;
  bool DrawTiles(const DisplayList& list, FrameBuffer& frame, const Color& background,
                 std::optional<double> seconds);
  std::unique_ptr<Memory> memory;
};
