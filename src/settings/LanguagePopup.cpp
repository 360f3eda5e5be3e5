#include "settings/LanguagePopup.h"

#include "account/Customer.h"
#include "app/LocalisationManager.h"
#include "cards/ownership/CollectionRefresher.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<LanguagePopup> registered;
}

void LanguagePopup::Open() { CanvasOverlay::Instance()->Open<LanguagePopup>("LanguagePopup"); }

void LanguagePopup::Awake() {
  languageBefore = LocalisationManager::Get().languageKey;
  std::vector<std::string> names;
  for (const Language& language : LocalisationManager::Get().Languages()) names.push_back(language.name);
  SetOptions(names);
}

int LanguagePopup::CheckCurrentSelection() {
  const auto& manager = LocalisationManager::Get();
  const auto languages = manager.Languages();
  const auto current = std::find_if(languages.begin(), languages.end(),
                                    [&](const Language& one) { return one.key == manager.languageKey; });
  return static_cast<int>(current - languages.begin());
}

void LanguagePopup::OptionPressed(int index) {
  SingleSelectPopup::OptionPressed(index);
  LocalisationManager::Get().SetLanguage(LocalisationManager::Get().Languages()[index].key);
}

void LanguagePopup::DoneButtonPressed() {
  const std::string& language = LocalisationManager::Get().languageKey;
  if (!Customer::Instance() || std::exchange(languageBefore, language) == language)
    return SingleSelectPopup::DoneButtonPressed();
  auto* refresher = object().Get<CollectionRefresher>();
  refresher->OnCollectionRefreshed.Add(this, [this] { SingleSelectPopup::DoneButtonPressed(); });
  refresher->BeginRefreshCardSummary();
}
