#pragma once
#include "engine/core/Object.h"

class Carry;

// Where carried things may be dropped. The object's part "lit", if it has one, shows while a thing that it
// would take is held over it.
class CarryTarget : public Component {
 public:
  std::function<bool(const Carry&)> takes;  // unset: everything
  Event<Carry&> dropped;
  Event<Carry&> heldOver;  // each time that the finger moves above it

  void Bind(Binder& bind) override;
  void Awake() override { Light(false); }
  void Light(bool on);

 private:
  Ref<Object> lit;
};
