#pragma once
#include <memory>
#include <string>
#include <vector>

#include "app/Configuration.h"
#include "app/PublicVariables.h"
#include "engine/core/Ref.h"

class Object;
struct FilterCriteria;

// What one screen, a link or a notification leaves for the next screen. Signing out empties all of it, so
// nothing of a player is left for the next. A field comes with the screen that reads it.
struct HandOver {
  bool appLoaded = false;  // the first screen after the launch has opened
  bool homeScreenVisited = false;
  std::string lastPlayer;  // who has played on this device before, by their nickname

  // --- Where the next screen opens; -1 and empty for nowhere in particular ---
  int sceneTab = -1;
  int friendTabindex = -1;
  int collectionTabIndex = -1;
  int rewardsTabIndex = -1;
  bool opensSettings = false;
  std::string sceneSection;  // "FUSION" or "DECKS" of the collection, "PROFILE" or "TRADES" of home
  int cardInSpace = 0;       // the card that "arExperience" shows

  // --- What links and notifications bring ---
  std::string dynamicLinkMetaDataString;
  std::string referrersCode;  // of whoever brought a player who signs in later
  bool wasInvited = false;    // a friend's link has just been followed
  std::string deepLinkListingID;
  std::string promoCode;
  std::string productCode;
  std::string deckCode;
  std::string sharedDeckCode;

  // --- The card that was just made out of others, for the scene that reveals it ---
  std::string fusionCardModelID;
  std::string craftingBackground;                      // file key of what is behind it
  std::vector<std::pair<int, int>> fusionIngredients;  // cards, and how many of each

  bool showCreateAccountPopup = false;  // the home screen offers a guest to keep everything
  // --- One visit of the wheel, from home to home ---
  struct {
    bool adWatched = false;    // the advert for another spin has had its turn
    bool wantsGold = false;    // golden spins were just bought
    bool boughtSpins = false;  // they were offered, and taken
    bool spinsAtOnce = false;  // "Spin!" has been pressed already
  } wheelVisit;

  bool showInterstitial = false;  // the home screen begins with an advert

  // --- What screens remember ---
  std::shared_ptr<OrderedMap<std::string, FilterCriteria>> collectionFilterCriteria;
  int collectionSortCondition = 0;  // CardManager::SortCondition
  bool collectionAscending = false;
};

// The app's state outside of any scene: AppStaticData::Get().sceneTab = 2. What stands here itself belongs to
// the device and stays; what belongs to the player is in `HandOver`. What a feature keeps of a player lives
// in the `Customer` (account/Customer.h).
class AppStaticData : public HandOver {
 public:
  static AppStaticData& Get();
  void ForgetPlayer();

  // --- Environment ---
  std::string environment = "production";  // or "staging", "beta"
  Configuration configuration;
  PublicVariables publicVariables;
  int friendVersion = 1;
  std::string GetKeyValueFromDecryption(const std::string& key) const;  // empty for a key it lacks
  const std::string& cdnPath() const { return configuration.cdnPath; }
  int deckSlotMax() const { return publicVariables.deckSlotMax; }
  int deck_name_limit() const { return publicVariables.deck_name_limit; }
  int tradeUnlockLevel() const { return publicVariables.tradeUnlockLevel; }
  bool showCraftingWarning() const { return publicVariables.showCraftingWarning; }
  bool useOtherSpecialShopCell() const { return publicVariables.useOtherSpecialShopCell; }
  bool ghostBotDecks() const { return publicVariables.ghostBotDecks; }
  const std::vector<std::string>& welcomeCards() const { return publicVariables.welcome_cardsV3; }

  // --- Switches ---
  bool disabledTaunts = false;               // the player has muted the others, until the next battle
  bool ownAllCards = false;                  // debug switch of "staging"
  bool interstitialOverride = false;         // the same
  bool hasNewPlayerChangedLanguage = false;  // the card texts must be fetched again
  Ref<Object> activePopup;                   // the back key presses its close, cancel or done button
};
