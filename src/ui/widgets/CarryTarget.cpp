#include "ui/widgets/CarryTarget.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<CarryTarget> registered;
}

void CarryTarget::Bind(Binder& bind) { bind.Optional("lit", lit); }

void CarryTarget::Light(bool on) {
  if (lit) lit->SetActive(on);
}
