#include "engine/ui/Toggle.h"

#include "engine/ui/ToggleGroup.h"

void Toggle::Bind(Binder& bind) {
  Control::Bind(bind);
  bind.Value("isOn", on).Optional("on", onPart).Optional("off", offPart);
}

void Toggle::Awake() {
  Control::Awake();
  Show();
}

void Toggle::Show() {
  if (onPart) onPart->SetActive(on);
  if (offPart) offPart->SetActive(!on);
}

ToggleGroup* Toggle::Group() const { return object().GetInParent<ToggleGroup>(); }

void Toggle::Set(bool value, bool tell) {
  if (on == value) return;
  on = value;
  Show();
  if (ToggleGroup* group = Group(); group && on) group->TurnOffOthers(*this, tell);
  if (!tell) return;
  changed(on);
  object().Fire("toggle");
}

void Toggle::OnPointerClick(Pointer&) {
  if (!Interactable()) return;
  const ToggleGroup* group = Group();
  if (on && group && !group->allowsNone) return;
  SetOn(!on);
}
