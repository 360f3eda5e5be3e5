#include "ui/effects/ItemDisplayerV2.h"

#include "app/Numbers.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {
Registered<ItemDisplayerV2> registered;
}

void ItemDisplayerV2::Bind(Binder& bind) { bind("label", label).Optional("icon", icon); }

void ItemDisplayerV2::SetQuantity(int64_t value) {
  quantity = value;
  label->SetText(Numbers::Grouped(value));
}

void ItemDisplayerV2::AddItem(int64_t amount) {
  SetQuantity(quantity + amount);
  Jump();
}

void ItemDisplayerV2::Jump() {
  jump.Complete();  // the icon is back at its size, and never grows from jump to jump
  if (icon) jump = Punch(icon, Property::Scale, 0.35f, 0.3, 8, 0.5f);
}
