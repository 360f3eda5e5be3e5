#include "app/RemoteConfigVariablesManager.h"

#include "app/AppStaticData.h"
#include "engine/data/Records.h"
#include "services/Services.h"

const Json* RemoteConfigVariablesManager::Find(const std::string& key) {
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
  };
  if (const Json* value = FindMember(AppStaticData::Get().publicVariables.remoteConfig, key)) return value;
  if (const Json* value = FindMember(Services::Current().remoteSettings.Values(), key)) return value;
  return FindMember(defaults, key);
}

bool RemoteConfigVariablesManager::GetBoolVariable(const std::string& key) {
  const Json* value = Find(key);
  return value && ValueOr(Json{{"value", *value}}, "value", false);
}

double RemoteConfigVariablesManager::GetNumberVariable(const std::string& key) {
  const Json* value = Find(key);
  return value ? ValueOr(Json{{"value", *value}}, "value", 0.0) : 0;
}

int RemoteConfigVariablesManager::GetIntVariable(const std::string& key) {
  const double number = GetNumberVariable(key);
  return number > INT32_MIN && number < INT32_MAX ? static_cast<int>(number) : 0;
}

std::string RemoteConfigVariablesManager::GetStringVariable(const std::string& key) {
  const Json* value = Find(key);
  return value ? ValueOr(Json{{"value", *value}}, "value", "") : "";
}
