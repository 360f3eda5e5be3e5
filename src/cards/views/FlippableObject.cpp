#include "cards/views/FlippableObject.h"

#include "cards/views/DragRotator.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<FlippableObject> registered;
const Rotation frontRotation, backRotation = Rotation::Around({0, 1, 0}, 180);
}  // namespace

void FlippableObject::Bind(Binder& bind) {
  bind("frontFaceObject", frontObject).Optional("backFaceObject", backObject);
  bind.Value("flipTime", flipTime).Value("rise", rise);
  frontCanvas = &frontObject->GetOrAdd<Canvas>();
  dragRotator = object().Get<DragRotator>();
}

void FlippableObject::SetVisibleFace(bool front) {
  frontFacing = visible = front;
  ResetPosition();
  frontObject->SetActive(true);
  ShowSides(front);
}

void FlippableObject::ResetPosition() {
  flipCompletion = {};
  flipping = false;
  t = 0;
  const Rotation& rest = frontFacing ? frontRotation : backRotation;
  if (dragRotator) {
    dragRotator->RestAt(rest);
    dragRotator->SetEnabled(true);
  }
  object().rect.SetRotation(rest);
  object().rect.SetScale(1);
}

// The front stays active behind the back: it may be given another card there.
void FlippableObject::ShowSides(bool front) {
  if (!backObject) return;
  backObject->SetActive(!front);
  if (frontCanvas) frontCanvas->SetEnabled(front);
}

void FlippableObject::Flip(Completion completion) {
  if (!Enabled()) return;
  flipCompletion = std::move(completion);
  if (flipping) return;
  if (dragRotator) dragRotator->SetEnabled(false);
  flipping = true;
  visible = !visible;
}

void FlippableObject::FlipToFront() {
  SetVisibleFace(false);
  Flip();
}

void FlippableObject::FlipToBack() {
  SetVisibleFace(true);
  Flip();
}

void FlippableObject::Update() {
  if (!flipping) return;
  t += static_cast<float>(world().clock.delta);
  const float part = std::min(t / flipTime, 1.0f), eased = part * part * (3 - 2 * part);
  const float turned = frontFacing ? eased : 1 - eased;
  object().rect.SetRotation(Rotation::Around({0, 1, 0}, 180 * turned));
  ShowSides(turned < 0.5f);
  object().rect.SetScale(1 + rise * (1 - std::abs(1 - 2 * part)));
  if (part < 1) return;
  const Completion completed = std::exchange(flipCompletion, {});
  if (completed) completed(true);
  frontFacing = !frontFacing;
  ResetPosition();
}
