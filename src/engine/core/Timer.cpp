/*
 * Runs delayed calls by game time. Step first lets CatchUp bring repeating timers forward after a
 * sleep, then makes the due calls and drops what is no longer pending.
 */
#include "engine/core/Timer.h"

#include <algorithm>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/data/Log.h"

Timer Timers::Add(const Referable* owner, double delay, double interval, std::function<void()> call) {
  timers.push_back(std::make_shared<Timer::State>(owner, std::move(call), interval, clock.time + delay));
  return Timer(timers.back());
}

void Timers::CatchUp() {
  constexpr double slowFrame = 1;
  const int64_t now = clock.UtcNow(), before = std::exchange(lastStep, now);
  const double slept = static_cast<double>(now - before) / 1000 - clock.delta;
  if (before == 0 || slept < slowFrame) return;
  for (const auto& timer : timers)
    if (timer->interval > 0) timer->due = std::max(timer->due - slept, clock.time);
}

void Timers::Step() {
  CatchUp();
  // Timers added by a call wait for the next Step.
  const size_t count = timers.size();
  for (size_t i = 0; i < count; ++i) {
    // A copy, since a call may add timers and so move the vector's contents.
    const auto timer = timers[i];
    if (!timer->owner) timer->pending = false;
    if (!timer->pending || clock.time < timer->due) continue;
    timer->due += timer->interval;
    // Set before the call, so that a Cancel from inside it lasts.
    timer->pending = timer->interval > 0;
    Guarded("A delayed call", timer->call);
  }
  std::erase_if(timers, [](const auto& timer) { return !timer->pending; });
}
