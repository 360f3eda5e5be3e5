#include "engine/core/Component.h"

#include "engine/core/World.h"
#include "engine/data/Log.h"

Component::~Component() = default;

World& Component::world() const { return owner->world(); }

bool Component::ActiveAndEnabled() const { return enabled && owner->ActiveInHierarchy(); }

void Component::Run(void (Component::*hook)()) {
  Guarded(owner->name, [&] { (this->*hook)(); });
}

void Component::SetEnabled(bool value) {
  enabled = value;
  owner->ShowComponent(*this);
}

RoutineHandle Component::StartRoutine(Routine routine) {
  if (!owner->ActiveInHierarchy()) {
    LogWarning("'{}' is not active: its routine does not start", owner->name);
    return {};
  }
  hasRoutines = true;
  return world().routines.Start(std::move(routine), this);
}

void Component::StopAllRoutines() { world().routines.StopAll(this); }

Timer Component::After(double seconds, std::function<void()> call) {
  return world().timers.Add(this, seconds, 0, std::move(call));
}

// What is destroyed stands until the frame ends, but the player whom it shows may have signed out.
Timer Component::Every(double firstSeconds, double seconds, std::function<void()> call) {
  return world().timers.Add(this, firstSeconds, seconds, [this, call = std::move(call)] {
    for (const Object* object = owner; object; object = object->Parent())
      if (object->Destroyed()) return;
    call();
  });
}
