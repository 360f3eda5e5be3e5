#pragma once
#include <string>
#include <vector>

#include "engine/data/Records.h"

// The environment's public status node.
struct PublicVariables {
  bool maintenance = false;
  std::string maintenanceMessage;
  std::string minimumVersionAndroid;
  std::string minimumVersionIOS;
  std::string updateMessage;
  double requestTimeout = 30;  // seconds
  int deckSlotMax = 0;
  int deck_name_limit = 0;  // 0: no limit
  int tradeUnlockLevel = 0;
  bool showCraftingWarning = false;
  bool useOtherSpecialShopCell = false;
  bool ghostBotDecks = false;
  std::vector<std::string> welcome_cardsV3;
  std::string addFriendText;  // {0} the player's name, {1} the link
  std::string supportEmail;
  Json remoteConfig = Json::object();  // these win over the remote settings
  template <class V>
  void Members(V&& v) {
    v("maintenance", maintenance);
    v("maintenanceMessage", maintenanceMessage);
    v("minimumVersionAndroid", minimumVersionAndroid);
    v("minimumVersionIOS", minimumVersionIOS);
    v("updateMessage", updateMessage);
    v("requestTimeout", requestTimeout);
    v("deckSlotMax", deckSlotMax);
    v("deck_name_limit", deck_name_limit);
    v("tradeUnlockLevel", tradeUnlockLevel);
    v("showCraftingWarning", showCraftingWarning);
    v("useOtherSpecialShopCell", useOtherSpecialShopCell);
    v("ghostBotDecks", ghostBotDecks);
    v("welcome_cardsV3", welcome_cardsV3);
    v("addFriendText", addFriendText);
    v("supportEmail", supportEmail);
    v("remoteConfig", remoteConfig);
  }
};

// Below zero, 0 or above, part by part: "1.9" comes before "1.10".
int CompareVersions(const std::string& a, const std::string& b);
