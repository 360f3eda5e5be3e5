#pragma once
#include "engine/core/World.h"
#include "engine/draw/DisplayList.h"
#include "engine/draw/FrameBuffer.h"
#include "engine/draw/Rasterizer.h"

// Paints the screen, frame after frame, and fades from scene to scene.
class ScreenPainter {
 public:
  explicit ScreenPainter(World& world);

  void Resize(Vec2 pixels);
  DisplayList& Record(bool still = false);  // what is on the screen; more may be laid over it
  void Paint();

  const FrameBuffer& Seen() const { return *seen; }
  const std::vector<Rasterizer::Tile>& Changed() const { return changed; }  // of what was seen before

 private:
  void Show(const FrameBuffer& frame);

  World& world;
  DisplayList list;
  Rasterizer rasterizer;
  FrameBuffer now, before, mixture;  // the last two are for changes of scene
  const FrameBuffer* seen = &now;
  std::vector<Rasterizer::Tile> changed;
};
