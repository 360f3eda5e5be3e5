#include "ui/LanguagePopup.h"

#include "app/AppStaticData.h"
#include "app/LocalisationManager.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<LanguagePopup> registered;
}

void LanguagePopup::Awake() {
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
  const std::string key = LocalisationManager::Get().Languages()[index].key;
  if (key == LocalisationManager::Get().languageKey) return;
  LocalisationManager::Get().SetLanguage(key);
  AppStaticData::Get().hasNewPlayerChangedLanguage = key != "en_GB";  // card texts come in each language
}
