/*
 * Turns a time since the start into a round and a part of it, and leaves showing them to the
 * subclass. Advance and Complete both go through Seek, which calls Begin once the delay is over
 * and closes each finished round before showing the next.
 */
#include "engine/core/TweenState.h"

#include <limits>

double TweenState::Total() const {
  if (loops < 0 && duration > 0) return std::numeric_limits<double>::infinity();
  return delay + duration * std::max(loops, 1);
}

void TweenState::Seek(double to) {
  if (Gone()) return;
  const double total = Total();
  position = std::clamp(to, 0.0, total);
  const bool atEnd = to >= total;
  const double playing = position - delay;
  if (playing < 0 && !begun) return;
  if (!begun) {
    begun = true;
    Begin();
    if (onStart) onStart();
  }

  int newRound = 0;
  double part = 0;
  if (atEnd) {
    // Stays at the end of the last round instead of the start of one more.
    newRound = std::max(loops, 1) - 1;
    part = 1;
  } else if (playing > 0) {
    // With a duration of 2, 3.5 seconds of play is round 1, part 0.75; ThereAndBack shows that as
    // 0.25.
    newRound = static_cast<int>(playing / duration);
    part = std::min(playing / duration - newRound, 1.0);
  }
  while (round < newRound) EndRound(round++);
  round = newRound;
  Show(loop == Loop::ThereAndBack && round % 2 ? 1 - part : part, round);
  if (onUpdate) onUpdate();

  const bool wasCompleted = std::exchange(completed, atEnd);
  if (completed && !wasCompleted && !killed && onComplete) onComplete();
}

void TweenState::Advance(double seconds) {
  Seek(backwards ? position - seconds : position + seconds);
  // Played backwards, the end is at position 0, which Seek doesn't count as completed.
  if (backwards && position <= 0 && !killed && onComplete) onComplete();
}

void TweenState::Complete() {
  backwards = paused = false;
  // An endless one ends with the round it is in.
  if (loops < 0) loops = round + 1;
  Seek(Total());
}

void TweenState::Rewind(bool fresh) {
  if (begun && !Gone()) Reset(fresh);
  if (fresh) begun = false;
  position = 0;
  round = 0;
  completed = false;
}
