#include "app/RemoteConfigVariablesManager.h"

#include "app/AppStaticData.h"
#include "engine/data/Records.h"
#include "services/Services.h"

const Json& RemoteConfigVariablesManager::SettingsWith(const std::string& key) {
  static const Json defaults = {
      {"deckSize", 18},
      {"casualBotGames", 3},
      {"leagueBotGames", 3},
      {"fixedBotDeckGames", 3},
      {"useGhostDecks", true},
      {"interstitialTimeoutMins", 30},
      {"requiredCraftingDuplicates", 9},
      {"newNewsDuration", 48},
      {"craftingEnabled", false},
      {"buyProductImmediately", false},
      {"buyIAPImmediately", false},
      {"displayStrikethroughPrice", false},
      {"showCardTutorialPopups2", true},
      {"showPackTutorialBanner", true},
      {"openPackSpinAgain", false},
      {"adSpinAgain", false},
      {"showMultipleAccountWarningPopup", true},
      {"spanishEnabled", true},
      {"italianEnabled", true},
      {"frenchEnabled", true},
      {"germanEnabled", true},
      {"forceEnglish", false},
      {"commonCurrencyName", "Coins"},
      {"premiumCurrencyName", "Tokens"},
      {"goldenSpinner1x", "GOLDEN_SPINNER"},
      {"goldenSpinner3x", "GOLDEN_SPINNER_3"},
  };
  const Json& overrides = AppStaticData::Get().publicVariables.remoteConfig;
  if (FindMember(overrides, key)) return overrides;
  const Json& fetched = Services::Current().remoteSettings.Values();
  return FindMember(fetched, key) ? fetched : defaults;
}

bool RemoteConfigVariablesManager::GetBoolVariable(const std::string& key) {
  return ValueOr(SettingsWith(key), key, false);
}

double RemoteConfigVariablesManager::GetNumberVariable(const std::string& key) {
  return ValueOr(SettingsWith(key), key, 0.0);
}

int RemoteConfigVariablesManager::GetIntVariable(const std::string& key) {
  const double number = GetNumberVariable(key);
  return number > INT32_MIN && number < INT32_MAX ? static_cast<int>(number) : 0;
}

std::string RemoteConfigVariablesManager::GetStringVariable(const std::string& key) {
  return ValueOr(SettingsWith(key), key, "");
}
