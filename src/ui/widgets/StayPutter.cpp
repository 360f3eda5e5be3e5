#include "ui/widgets/StayPutter.h"

#include "engine/ui/ComponentTypes.h"

namespace {
Registered<StayPutter> registered;
}

void StayPutter::Update() {
  if (const Object* parent = object().Parent())
    object().rect.SetRotation(parent->rect.WorldRotation().Inverse());
}
