#include "engine/ui/ScreenPainter.h"

#include "engine/ui/SceneChange.h"
#include "engine/ui/Screen.h"

namespace {
constexpr double secondsAtOnce = 0.004;  // for a screen that isn't seen yet

void Mix(const FrameBuffer& from, const FrameBuffer& to, float part, FrameBuffer& mixture) {
  const auto share = static_cast<uint32_t>(part * 256), rest = 256 - share;
  constexpr uint32_t even = 0x00ff00ff, odd = 0xff00ff00;
  for (size_t i = 0; i < to.pixels.size(); ++i) {
    const uint32_t a = from.pixels[i], b = to.pixels[i];
    mixture.pixels[i] = (((a & even) * rest + (b & even) * share) >> 8 & even) |
                        (((a >> 8 & even) * rest + (b >> 8 & even) * share) & odd);
  }
}
}  // namespace

ScreenPainter::ScreenPainter(World& world) : world(world) {}

void ScreenPainter::Resize(Vec2 pixels) {
  // Memory used for the first time is slow: a change of scenes finds its own ready.
  for (FrameBuffer* frame : {&now, &before, &mixture})
    frame->Resize(static_cast<int>(pixels.x), static_cast<int>(pixels.y));
  before.width = 0;  // holds no screen yet
  seen = &now;
  rasterizer.Forget();
  world.Get<Screen>().SetPixels(pixels);
}

DisplayList& ScreenPainter::Record(bool still) {
  rasterizer.patience = still ? 0 : 5;  // a blurred screen moves on ten times a second
  list.Clear();
  // The frame in which a scene opens has enough to do.
  auto& change = world.Get<SceneChange>();
  if (change.TakeBegun()) {
    before = *seen;
    return list;
  }
  world.Get<Screen>().Record(list, still);
  return list;
}

void ScreenPainter::Paint() {
  auto& change = world.Get<SceneChange>();
  const bool sameSize = before.width == now.width && before.height == now.height;
  if (sameSize && change.Covers()) {
    // A blurred screen takes long, and all of it changes with each thing that comes.
    const bool tooEarly = list.commands.empty() || (!list.backdrops.empty() && change.Waits());
    change.Painted(!tooEarly && rasterizer.DrawSome(list, now, secondsAtOnce));
    return Show(before);
  }
  changed = rasterizer.Draw(list, now);
  change.Painted(true);
  if (sameSize && change.Fades()) {
    Mix(before, now, change.NewPart(), mixture);
    return Show(mixture);
  }
  Show(now);
}

void ScreenPainter::Show(const FrameBuffer& frame) {
  if (&frame == &before) changed.clear();
  if (&frame == &mixture || (&frame == &now && seen != &now)) changed = {{0, 0, frame.width, frame.height}};
  seen = &frame;
}
