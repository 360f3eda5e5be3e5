#include "settings/LanguagePopup.h"

#include "account/Customer.h"
#include "app/LocalisationManager.h"
#include "cards/ownership/CollectionRefresher.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/overlay/LoadingView.h"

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
  StartRoutine(Refresh());
}

// Whoever goes back reads the cards in the new language after the next start.
Routine LanguagePopup::Refresh() {
  const LoadingView loading;
  const Answer<bool> refreshed;
  auto* refresher = object().Get<CollectionRefresher>();
  refresher->OnCollectionRefreshed.Add(this, [refreshed] { refreshed(true); });
  refresher->BeginRefreshCardSummary();
  co_await loading.For(refreshed);
  SingleSelectPopup::DoneButtonPressed();
}
