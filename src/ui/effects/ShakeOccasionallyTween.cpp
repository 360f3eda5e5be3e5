/*
 * Shakes an object after random waits and puts it back afterwards. A timer leads to ShakeNow, and
 * the end of a shake books the next timer while the loop is on. The resting place is held just for
 * the length of a shake, so the object may be moved in between.
 */
#include "ui/effects/ShakeOccasionallyTween.h"

#include "engine/core/Binder.h"
#include "engine/data/Random.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<ShakeOccasionallyTween> registered;
float Between(Vec2 range) { return static_cast<float>(Chance().Between(range.x, range.y)); }
}  // namespace

void ShakeOccasionallyTween::Bind(Binder& bind) {
  bind.Value("shakeDuration", duration).Value("shakeStrength", strength).Value("shakePause", pause);
  bind.Value("playsAtOnce", playsAtOnce);
}

void ShakeOccasionallyTween::OnEnable() {
  if (playsAtOnce) StartShakeLoop();
}

void ShakeOccasionallyTween::StartShakeLoop() {
  StopShakeLoop();
  looping = true;
  next = After(Between(pause), [this] { ShakeNow(); });
}

void ShakeOccasionallyTween::StopShakeLoop() {
  looping = false;
  next.Cancel();
  Rest();
}

void ShakeOccasionallyTween::ShakeOnce() {
  // Drops the waiting shake of a loop; the end of this one books a new one.
  next.Cancel();
  ShakeNow();
}

void ShakeOccasionallyTween::ShakeNow() {
  // An unfinished shake is undone first, or its shaken position would be taken for the resting
  // place.
  Rest();
  place = object().rect.AnchoredPosition();
  // One strength serves both axes: 10 gives 10 across and 4 up and down.
  const float most = Between(strength);
  shake = Shake(this, Property::AnchoredPosition, {most, most * 0.4f}, Between(duration), 18, 25);
  shake.OnComplete([this] {
    Rest();
    if (looping) next = After(Between(pause), [this] { ShakeNow(); });
  });
}

void ShakeOccasionallyTween::Rest() {
  shake.Kill();
  // Taking the place out as it is used makes a second Rest harmless to an object moved since.
  if (place) object().rect.SetAnchoredPosition(*std::exchange(place, std::nullopt));
}
