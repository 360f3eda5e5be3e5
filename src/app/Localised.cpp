#include "app/Localised.h"

#include "app/LocalisationManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace {
Registered<Localised> registered;

std::string Translate(const std::string& text) {
  return LocalisationManager::GetLocalisedText("LK_" + text, text);
}
}  // namespace

void Localised::Bind(Binder& bind) { bind.Value("text", text).Value("placeholder", placeholder); }

void Localised::OnEnable() {
  if (!listening) LocalisationManager::Get().languageChanged.Add(this, &Localised::Refresh);
  listening = true;
  Refresh();
}

void Localised::Refresh() {
  if (auto* field = object().Get<TextField>()) {
    field->SetPlaceholder(Translate(placeholder));
  } else if (auto* label = object().Get<Text>()) {
    label->SetText(Translate(text));
  }
}
