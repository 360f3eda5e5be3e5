#include "engine/ui/SceneChange.h"

namespace {
constexpr int quietAtLeast = 3;  // frames: one thing that has come may ask for the next
constexpr int quietAtMost = 12;  // where all moves all the time, the picture is never whole
constexpr double fadeSeconds = 0.2, justNow = 0.15;
}  // namespace

SceneChange::SceneChange() : world(World::Current()) {
  world.scenes.loaded.Add([this](const std::string&, SceneMode) { Begin(); });
  world.scenes.unloaded.Add([this](const std::string&) { Begin(); });
  world.frameSystems.Add([this] { Step(); });
}

void SceneChange::Begin(double seconds) {
  if (world.clock.time - paintedAt > justNow) return;
  atMost = phase == Phase::Covered ? std::max(atMost, seconds) : seconds;
  if (phase != Phase::Covered) {
    begun = true;
    coveredAt = world.clock.time;
  }
  phase = Phase::Covered;
  since = world.clock.time;
  quietFrames = 0;
  patience = 1;
  whole = false;
}

void SceneChange::Step() {
  if (phase == Phase::None) return;
  const double time = world.clock.time - since;
  quietFrames = std::exchange(waiting, false) ? 0 : quietFrames + 1;
  if (world.clock.time - paintedAt > justNow) {
    phase = Phase::None;
    begun = false;  // nobody has seen it
  } else if (phase == Phase::Fading) {
    if (time >= fadeSeconds) phase = Phase::None;
  } else if ((quietFrames >= quietAtLeast && whole) || quietFrames >= quietAtMost ||
             time > std::min(patience, atMost)) {
    phase = Phase::Fading;
    since = uncoveredAt = world.clock.time;
  }
}

float SceneChange::NewPart() const {
  const auto part = static_cast<float>((world.clock.time - since) / fadeSeconds);
  return part * part * (3 - 2 * part);
}

void SceneChange::Painted(bool nowWhole) {
  whole = nowWhole;
  paintedAt = world.clock.time;
}
