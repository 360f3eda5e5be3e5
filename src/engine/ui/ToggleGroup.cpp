#include "engine/ui/ToggleGroup.h"

#include "engine/ui/Toggle.h"

Toggle* ToggleGroup::Current() const {
  for (Toggle* toggle : object().GetAllInChildren<Toggle>()) {
    if (toggle->IsOn() && toggle->Group() == this) return toggle;
  }
  return nullptr;
}

void ToggleGroup::TurnOffOthers(const Toggle& chosen, bool tell) {
  for (Toggle* toggle : object().GetAllInChildren<Toggle>()) {
    if (toggle != &chosen && toggle->Group() == this) toggle->Set(false, tell);
  }
}
