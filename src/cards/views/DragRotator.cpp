#include "cards/views/DragRotator.h"

#include <cmath>

#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<DragRotator> registered;
constexpr float stiffness = 130, damping = 15;  // of the spring that brings it back
constexpr float fullSpeed = 2600;               // units a second at which it tilts as far as it goes
}  // namespace

void DragRotator::Bind(Binder& bind) { bind.Value("mostDegrees", mostDegrees); }

void DragRotator::OnEnable() {
  lastPlace = object().rect.Position().Flat();
  tilt = speed = {};
}

Vec2 DragRotator::Wanted(float seconds) {
  const Vec2 place = object().rect.Position().Flat();
  const Vec2 moved = (place - std::exchange(lastPlace, place)) / (seconds * fullSpeed);
  const Vec2 wanted = lean + moved;
  return wanted * (1 / std::max(1.0f, wanted.Length()));
}

void DragRotator::Update() {
  const auto seconds = static_cast<float>(std::min(world().clock.delta, 1 / 30.0));
  if (seconds <= 0) return;
  const Vec2 wanted = Wanted(seconds);
  if (wanted == Vec2{} && Resting()) return;
  speed += ((wanted - tilt) * stiffness - speed * damping) * seconds;
  tilt += speed * seconds;
  if (wanted == Vec2{} && tilt.Length() < 0.002f && speed.Length() < 0.02f) tilt = speed = {};
  object().rect.SetRotation(Rotation::Angles({-tilt.y * mostDegrees, tilt.x * mostDegrees, 0}) * rest);
}

void DragRotator::OnPointerDown(Pointer& pointer) {
  const Rect rect = object().rect.WorldRect();
  LeanTo({(pointer.position.x - rect.Center().x) / rect.width * 2,
          (pointer.position.y - rect.Center().y) / rect.height * 2});
  if (PressHandler* outer = Outer()) outer->OnPointerDown(pointer);
}

void DragRotator::OnPointerUp(Pointer& pointer) {
  LeanTo({});
  if (PressHandler* outer = Outer()) outer->OnPointerUp(pointer);
}

// The button or list that holds the card feels the finger too.
PressHandler* DragRotator::Outer() const { return object().Parent()->GetInParent<PressHandler>(); }
