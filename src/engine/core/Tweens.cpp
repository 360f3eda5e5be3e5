#include "engine/core/Tweens.h"

#include "engine/data/Log.h"

Tweens::Tweens() : world(World::Current()) {
  world.frameSystems.Add([this] { Step(); });
}

void Tweens::Add(std::shared_ptr<TweenState> state) {
  if (state->listed) return;
  state->listed = true;
  state->startedFrame = world.clock.frame;
  running.push_back(std::move(state));
}

void Tweens::Step() {
  // A call from a tween may start more; those begin in the next frame.
  const size_t count = running.size();
  for (size_t i = 0; i < count; ++i) {
    TweenState& tween = *running[i];
    if (!tween.listed || tween.paused || tween.Gone()) continue;
    if (tween.startedFrame == world.clock.frame && tween.Total() > 0) continue;
    Guarded("A tween", [&] { tween.Advance(world.clock.delta); });
  }
  std::erase_if(running, [](const auto& tween) {
    if (tween->listed && !tween->Gone() && (!tween->Finished() || tween->paused)) return false;
    tween->listed = false;
    return true;
  });
}

void Tweens::Kill(const Referable* target, const Object* object) {
  for (auto& tween : running) tween->Kill(target, object);
}

bool Tweens::IsTweening(const Referable* target, const Object* object) const {
  return std::ranges::any_of(running, [&](const auto& tween) {
    return tween->listed && !tween->Gone() && !tween->paused && !tween->Finished() &&
           tween->Concerns(target, object);
  });
}
