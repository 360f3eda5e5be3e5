#pragma once
#include "engine/core/World.h"

// When the scene changes, the old screen stays in view until the new one is complete, then one fades into the
// other. Whatever is still missing from the screen says so in every frame: a spinner, a picture on its way.
//
//   world().Get<SceneChange>().StillWaiting();
class SceneChange {
 public:
  SceneChange();

  // For whatever else changes most of the screen. Call it before or after that, in the same frame. The old
  // screen stays for so many seconds at most: who has pressed a tab wants to see that it was heard.
  void Begin(double atMost = 1e9);
  static constexpr double mostForTabs = 0.3, mostForPopups = 0.2;
  // For so many seconds since the change; then the player rather sees what there is.
  void StillWaiting(double seconds = 1) {
    waiting = true;
    patience = std::max(patience, seconds);
  }
  bool Covers() const { return phase == Phase::Covered; }  // the new screen can't be seen or touched yet

  // When something that has come at that time could be seen: not before the screen that it came with.
  double SeenSince(double cameAt) const {
    return cameAt >= coveredAt ? std::max(cameAt, uncoveredAt) : cameAt;
  }
  // Whoever presses something earlier means what was there before.
  bool Noticed(double cameAt) const {
    constexpr double noticing = 0.25;  // seconds
    return !Covers() && world.clock.time >= SeenSince(cameAt) + noticing;
  }

  bool Waits() const { return quietFrames == 0; }  // as of the last frame

  // For the ScreenPainter. While nobody paints, scenes change at once.
  bool Fades() const { return phase == Phase::Fading; }
  float NewPart() const;                                    // of the mixture while it fades, 0 to 1
  bool TakeBegun() { return std::exchange(begun, false); }  // what was seen until now is the old screen
  void Painted(bool whole);  // the new screen, as far as the time of a frame allowed

 private:
  enum class Phase { None, Covered, Fading };
  void Step();

  World& world;
  Phase phase = Phase::None;
  bool waiting = false, whole = false, begun = false;
  double since = 0, paintedAt = -1e9, patience = 1, atMost = 0;
  double coveredAt = -1e9, uncoveredAt = -1e9;
  int quietFrames = 0;
};
