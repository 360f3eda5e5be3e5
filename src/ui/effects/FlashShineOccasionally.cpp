/*
 * Moves a shader value from 0 to 1 to send a shine across the picture, after random waits. A timer
 * fires a flash and books the next timer, so the loop lasts until StopFlashes cancels it.
 * FlashOnce can also be called by itself and leaves that timer alone.
 */
#include "ui/effects/FlashShineOccasionally.h"

#include "engine/data/Random.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Graphic.h"

namespace {
Registered<FlashShineOccasionally> registered;
// Outside the 0 to 1 that a flash runs through; the band rests here between flashes.
constexpr float away = -1;
}  // namespace

void FlashShineOccasionally::Bind(Binder& bind) {
  bind.Value("shinePause", pause).Value("shineSeconds", duration).Value("playsAtOnce", playsAtOnce);
}

void FlashShineOccasionally::OnEnable() {
  if (playsAtOnce) StartFlashesAnimation();
}

void FlashShineOccasionally::StartFlashesAnimation() {
  StopFlashes();
  if (ActiveAndEnabled()) Schedule();
}

void FlashShineOccasionally::StopFlashes() {
  next.Cancel();
  if (!flash.Alive()) return;
  flash.Kill();
  // A killed flash leaves the band where it was, in the middle of the picture perhaps, so it is
  // put away by hand.
  SetPlace(away);
}

void FlashShineOccasionally::Schedule() {
  // The wait counts from the start of a flash, not its end: a pause of 2.5 with a flash of 0.7
  // leaves 1.8 seconds without shine.
  next = After(Chance().Between(pause.x, pause.y), [this] {
    FlashOnce();
    Schedule();
  });
}

void FlashShineOccasionally::FlashOnce() {
  flash.Kill();
  flash = TweenValue(this, 0.0f, 1.0f, duration, [this](float place) { SetPlace(place); });
  flash.Ease(Easing::InOutSine).OnComplete([this] { SetPlace(away); });
}

void FlashShineOccasionally::SetPlace(float place) {
  if (auto* graphic = object().Get<Graphic>()) graphic->SetMaterial("_ShineDistance", place);
}
