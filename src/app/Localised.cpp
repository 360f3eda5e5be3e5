#include "app/Localised.h"

#include "app/LocalisationManager.h"
#include "app/Numbers.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace {
Registered<Localised> registered;
}

std::string Localised::Of(const std::string& text) {
  return text.empty() ? "" : LocalisationManager::GetLocalisedText("LK_" + text, text);
}

std::string Localised::Count(int64_t count, const std::string& one, const std::string& many) {
  return Of(Numbers::IsOne(count) ? one : many, Numbers::Grouped(count));
}

std::string Localised::Filled(std::string text, const std::vector<std::string>& values) {
  for (size_t i = 0; i < values.size(); ++i) {
    const std::string place = fmt::format("{{{}}}", i);
    if (const size_t found = text.find(place); found != text.npos)
      text.replace(found, place.size(), values[i]);
  }
  return text;
}

void Localised::Show(const std::string& newText) {
  text = newText;
  Refresh();
}

void Localised::Bind(Binder& bind) { bind.Value("text", text).Value("placeholder", placeholder); }

void Localised::OnEnable() {
  if (!listening) LocalisationManager::Get().languageChanged.Add(this, &Localised::Refresh);
  listening = true;
  Refresh();
}

void Localised::Refresh() {
  if (auto* field = object().Get<TextField>()) {
    field->SetPlaceholder(Of(placeholder));
  } else if (auto* label = object().Get<Text>()) {
    label->SetText(Of(text));
  }
}
