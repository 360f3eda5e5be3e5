/*
 * Times a press from pointer down to its end and fires hold events while it lasts. Update,
 * OnPointerUp and LetGo can each end the press, but Release clears `down` first and so reports it
 * once. `wasHeld` outlives the release, so that a click that comes after it can still be dropped.
 */
#include "engine/ui/HoldButton.h"

#include "engine/core/World.h"

void HoldButton::Bind(Binder& bind) {
  Button::Bind(bind);
  bind.Value("holdTime", holdTime).Value("repeatTime", repeatTime);
}

float HoldButton::Progress() const {
  if (!down) return 0;
  if (wasHeld || holdTime <= 0) return 1;
  return std::min(1.0f, static_cast<float>(world().clock.time - pressTime) / holdTime);
}

void HoldButton::OnPointerDown(Pointer& pointer) {
  Button::OnPointerDown(pointer);
  wasHeld = false;
  if (!Interactable()) return;
  down = true;
  pressTime = world().clock.time;
  nextHold = pressTime + holdTime;
  pressStarted();
  object().Fire("press");
}

void HoldButton::Update() {
  Button::Update();
  // Interactable is false here, so Release only clears `down` and fires nothing.
  if (down && !Interactable()) Release();
  // One long frame can owe several holds: with holdTime 0.5, repeatTime 0.1 and 0.75 seconds
  // passed, it fires for 0.5, 0.6 and 0.7. A listener that ends the press also ends the loop.
  while (down && nextHold <= world().clock.time) {
    wasHeld = true;
    nextHold = repeatTime > 0 ? nextHold + repeatTime : std::numeric_limits<double>::infinity();
    held();
    object().Fire("hold");
  }
}

void HoldButton::Release() {
  if (!std::exchange(down, false) || !Interactable()) return;
  released();
  object().Fire("release");
}

void HoldButton::OnPointerUp(Pointer& pointer) {
  Button::OnPointerUp(pointer);
  Release();
}

void HoldButton::OnPointerClick(Pointer&) {
  if (!wasHeld) Click();
}

void HoldButton::LetGo() {
  Button::LetGo();
  Release();
}
