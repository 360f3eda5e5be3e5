#include "ui/widgets/PreferenceSwitch.h"

#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Toggle.h"
#include "services/Services.h"

namespace {
Registered<PreferenceSwitch> registered;
}

void PreferenceSwitch::Bind(Binder& bind) {
  bind("toggle", toggle)("caption", caption);
  bind.Value("preference", preference).Value("label", label).Value("onAtFirst", onAtFirst);
  bind.Value("onValue", onValue).Value("offValue", offValue);
  bind.Action("Toggled", &PreferenceSwitch::Toggled);
}

bool PreferenceSwitch::IsOn() const {
  if (!Services::Opened()) return onAtFirst;
  return Services::Current().preferences.GetInt(preference, onAtFirst ? onValue : offValue) == onValue;
}

void PreferenceSwitch::Refresh() {
  caption->Show(label);
  toggle->SetOnQuietly(IsOn());
}

void PreferenceSwitch::Toggled() {
  if (Services::Opened())
    Services::Current().preferences.SetInt(preference, toggle->IsOn() ? onValue : offValue);
  changed(toggle->IsOn());
  object().Fire("change");
}
