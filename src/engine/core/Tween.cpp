/*
 * Controls a running change through the state that its handle shares with the world's tweens.
 */
#include "engine/core/Tween.h"

#include "engine/core/Tweens.h"

void Tween::Run(bool backwards) {
  if (!state || state->Gone()) return;
  state->paused = false;
  state->backwards = backwards;
  World::Current().Get<Tweens>().Add(state);
}

void Tween::Restart() {
  if (!state || state->Gone()) return;
  state->Rewind();
  Run(false);
}

void Tween::Complete() {
  // The copy keeps the state alive even if OnComplete gives this handle another tween.
  if (Alive()) std::shared_ptr(state)->Complete();
}

void Tween::Kill() {
  if (state) state->killed = true;
}

Wait Until(Tween tween) {
  return Until([tween = std::move(tween)] { return !tween.Alive(); });
}
Wait operator co_await(const Tween& tween) { return Until(tween); }
