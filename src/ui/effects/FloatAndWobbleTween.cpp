/*
 * Keeps an object moving by two steps that call each other through one timer: Adjust drifts to a
 * random spot around the start, Hover moves on from there, and Adjust follows again. Begin records
 * the start position and angle that the drifts are measured from and that Stop restores. Two flags
 * keep the states apart: one is set from Play on, the other once a start has been recorded.
 */
#include "ui/effects/FloatAndWobbleTween.h"

#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/data/Random.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<FloatAndWobbleTween> registered;
float Within(float range) { return static_cast<float>(Chance().Between(-range, range)); }
}  // namespace

void FloatAndWobbleTween::Bind(Binder& bind) {
  bind.Value("drift", adjustmentMovementRange).Value("driftAngle", adjustmentRotationRange);
  bind.Value("hover", hoverMovementTarget).Value("hoverAngle", hoverRotationRange);
  bind.Value("startDelay", startDelay).Value("playsAtOnce", playsAtOnce);
}

void FloatAndWobbleTween::OnEnable() {
  // A Play from before the object was enabled goes on and is not begun anew.
  if (!started && playsAtOnce) Play();
}

void FloatAndWobbleTween::Play() {
  // Stop puts the object back first, so that Begin records its real place and not a spot it had
  // drifted to.
  Stop();
  started = true;
  if (startDelay > 0) {
    timer = After(startDelay, [this] { Begin(); });
  } else {
    Begin();
  }
}

void FloatAndWobbleTween::Begin() {
  startPosition = object().rect.AnchoredPosition();
  startAngle = object().rect.Angle();
  hovering = true;
  Adjust();
}

void FloatAndWobbleTween::Stop() {
  KillAllTweens();
  // During the start delay there is no recorded start to go back to, so the object stays where it
  // is.
  if (std::exchange(hovering, false)) {
    object().rect.SetAnchoredPosition(startPosition);
    object().rect.SetAngle(startAngle);
  }
  started = false;
}

void FloatAndWobbleTween::KillAllTweens() {
  movement.Kill();
  rotation.Kill();
  timer.Cancel();
  // This also ends tweens that other code runs on the same object. The hovering flag stays set, so
  // a later Stop still restores the start.
  KillTweens(object());
}

Vec2 FloatAndWobbleTween::SelectAdjustmentPosition() {
  // Measured from the start, not the present spot, so the drifts don't add up: with a start x of
  // 100 and a range of 14, x stays between 86 and 114.
  return startPosition + Vec2{Within(adjustmentMovementRange.x), Within(adjustmentMovementRange.y)};
}

float FloatAndWobbleTween::SelectAdjustmentRotation() { return startAngle + Within(adjustmentRotationRange); }

Vec2 FloatAndWobbleTween::CreateHoverPosition(Vec2 endAdjustmentPosition) {
  return endAdjustmentPosition + hoverMovementTarget;
}

void FloatAndWobbleTween::Adjust() {
  movement.Kill();
  rotation.Kill();
  const double seconds = Chance().Between(0.5, 1);
  movement = TweenTo(this, Property::AnchoredPosition, SelectAdjustmentPosition(), seconds);
  rotation = TweenTo(this, Property::Rotation, SelectAdjustmentRotation(), seconds);
  movement.Ease(Easing::InOutSine);
  rotation.Ease(Easing::InOutSine);
  timer = After(seconds, [this] { Hover(); });
}

void FloatAndWobbleTween::Hover() {
  // The drift is ended before the place is read below, whichever of timer and tween is done first.
  movement.Kill();
  rotation.Kill();
  const RectTransform& rect = object().rect;
  const double seconds = Chance().Between(1, 1.5);
  movement = TweenTo(this, Property::AnchoredPosition, CreateHoverPosition(rect.AnchoredPosition()), seconds);
  rotation = TweenTo(this, Property::Rotation, rect.Angle() + Within(hoverRotationRange), seconds);
  for (Tween* tween : {&movement, &rotation})
    tween->Ease(Easing::InOutSine).Loops(Tween::Endless, Loop::ThereAndBack);
  // At most 1 second, while one way of the bobbing takes at least 1, so the next drift sets out
  // from wherever the object has got to.
  timer = After(Chance().Between(0.5, 1), [this] { Adjust(); });
}
