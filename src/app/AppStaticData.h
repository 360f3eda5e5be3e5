#pragma once
#include <memory>
#include <string>
#include <vector>

#include "app/Configuration.h"
#include "app/PublicVariables.h"
#include "engine/core/Ref.h"

class LiveDatabase;
class Object;
class Texture;
struct FeaturedCollectionData;
struct FilterCriteria;
struct RewardChannel;
struct RWBannerItem;
struct RWFriend;
struct RWProduct;

// The app's state outside of any scene: where it runs, what the operator allows, and what one screen leaves
// for the next. AppStaticData::Get().sceneTab = 2; it lasts as long as the app runs.
class AppStaticData {
 public:
  static AppStaticData& Get();

  // --- Environment ---
  std::string environment = "production";  // or "staging", "beta"
  Configuration configuration;
  PublicVariables publicVariables;
  LiveDatabase* firebaseApp = nullptr;
  int friendVersion = 1;
  Json deviceRecord;         // what the operator knows of this device from earlier players
  int targetFrameRate = 60;  // of the device preference "frame_rate"
  std::string GetKeyValueFromDecryption(const std::string& key) const;  // empty for a key it lacks
  const std::string& cdnPath() const { return configuration.cdnPath; }
  int deckSlotMax() const { return publicVariables.deckSlotMax; }
  int deck_name_limit() const { return publicVariables.deck_name_limit; }
  int tradeUnlockLevel() const { return publicVariables.tradeUnlockLevel; }
  bool showCraftingWarning() const { return publicVariables.showCraftingWarning; }
  bool useOtherSpecialShopCell() const { return publicVariables.useOtherSpecialShopCell; }
  bool ghostBotDecks() const { return publicVariables.ghostBotDecks; }
  const std::vector<std::string>& welcomeCards() const { return publicVariables.welcome_cardsV3; }

  // --- Launch ---
  bool appLoaded = false;
  bool homeScreenVisited = false;
  bool ownAllCards = false;                  // debug switch of "staging"
  bool hasNewPlayerChangedLanguage = false;  // the card texts must be fetched again
  Ref<Object> activePopup;                   // the back key presses its close, cancel or done button

  // --- Where the next screen opens; -1 and empty for nowhere in particular ---
  int sceneTab = -1;
  int friendTabindex = -1;
  int tradeTabIndex = -1;
  int previousTradeSceneTab = -1;
  int collectionTabIndex = -1;
  int rewardsTabIndex = -1;
  std::string sceneSection;
  bool goBackToAlerts = false;
  bool goTradeTradesTab = false;
  bool goToShopThemesTab = false;
  bool goToProfile = false;

  // --- What links and notifications bring ---
  std::string dynamicLinkMetaDataString;
  std::string deepLinkListingID;
  std::string promoCode;
  std::string productCode;
  std::string deckCode;
  std::string sharedDeckCode;

  // --- One-shot requests to the home hub and the shop ---
  bool displayLocalisationPopup = false;
  bool showCreateAccountPopup = false;
  bool showInterstitial = false;
  bool interstitialOverride = false;
  bool showHomeRewardsPointer = false;
  bool showHomeDailyRewardsPointer = false;
  bool showShopDailyRewardsPointer = false;
  bool boughtThemePack = false;

  // --- Rewards, crafting, battle ---
  bool claimingMultipleSpins = false;
  bool claimingUnusedSpin = false;
  bool boughtSpins = false;
  bool adSpinWatched = false;
  bool disabledTaunts = false;
  std::string craftingBackground;
  std::string fusionCardModelID;
  std::shared_ptr<RewardChannel> rewardChannel;
  std::shared_ptr<RWProduct> productToBuy;

  // --- What screens remember ---
  std::shared_ptr<OrderedMap<std::string, FilterCriteria>> collectionFilterCriteria;
  std::shared_ptr<OrderedMap<std::string, FilterCriteria>> achievementsFilterCriteria;
  int collectionSortCondition = 0;    // CardManager::SortCondition
  int achievementsSortCondition = 0;  // AchievementsViewController::SortCondition
  std::shared_ptr<OrderedMap<int, int>> tempRulesDictionary;
  std::shared_ptr<std::vector<FeaturedCollectionData>> tempFeaturedCollectionsList;
  std::shared_ptr<std::vector<RWFriend>> mutualFriendsList;
  std::shared_ptr<std::vector<RWBannerItem>> storedBannerItemsArray;
  std::shared_ptr<Texture> avatarTexture;
  std::shared_ptr<Texture> packOpeningBackgroundTexture;
};
