/*
 * Turns its object by a random angle from a list, on top of the rotation it first had.
 */
#include "ui/effects/RandomiseRotationFromPresetsOnStart.h"

#include "engine/core/Binder.h"
#include "engine/data/Random.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<RandomiseRotationFromPresetsOnStart> registered;
}

void RandomiseRotationFromPresetsOnStart::Bind(Binder& bind) { bind.Value("angles", presets); }

void RandomiseRotationFromPresetsOnStart::Initialise() {
  // Kept from the first call, so that further calls replace the turn and don't add to it.
  if (!original) original = object().rect.LocalRotation();
  stored = presets.empty() ? *original : *original * Rotation::Angle(Chance().Pick(presets));
  object().rect.SetRotation(stored);
}
