#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <typeindex>
#include <vector>

#include "account/CustProfile.h"
#include "account/FirebasePrefs.h"
#include "account/PlayerStatus.h"
#include "app/Session.h"
#include "battle/engine/records/LeagueRules.h"
#include "cards/ownership/RWDeck.h"
#include "engine/core/Event.h"
#include "engine/core/Ref.h"

// The signed-in player. Everything that belongs to one player and not to the device lives here, and so is
// gone after the sign-out. What a feature keeps of the player it defines itself; this holds one of each such
// type, made on first use, from the `Customer&` if it takes one:
//
//   auto& tasks = Customer::Instance()->Get<TasksManager>();
class Customer : public Referable {
 public:
  explicit Customer(std::string firebaseUID);
  // Null before sign-in and after sign-out.
  static Customer* Instance();

  template <class T>
  T& Get() {
    auto& thing = things[typeid(T)];
    if constexpr (std::is_constructible_v<T, Customer&>) {
      if (!thing) thing = std::make_shared<T>(*this);
    } else {
      if (!thing) thing = std::make_shared<T>();
    }
    return *static_cast<T*>(thing.get());
  }

  const std::string firebaseUID;
  std::string custId;  // empty until the backend has answered
  std::optional<Session> session;

  CustProfile custProfile;
  FirebasePrefs prefs;

  std::string nickname() const { return givenNickname.value_or("Guest"); }
  bool HasNickname() const { return givenNickname.has_value(); }
  std::string ShownNickname() const;  // a guest is called so in the player's language
  void SetNickname(std::string nickname);
  Event<> nicknameChanged;

  // --- Balances, by currency id ---
  int64_t coinCount = 0;               // "0"
  int64_t gemCount = 0;                // "4000"
  int64_t regularSpinsCount = 0;       // "2001"
  int64_t goldSpinsCount = 0;          // "2002"
  int64_t tradeTokens = 0;             // "3000"
  int64_t tradeTokensMax = 0;          //
  int64_t basicGeneratorCount = 0;     // "6000"
  int64_t fastGeneratorCount = 0;      // "6001"
  int64_t veryFastGeneratorCount = 0;  // "6002"
  int64_t instantGeneratorCount = 0;   // "6003"
  int64_t deckSlotsCount = 0;          // "6500"
  int64_t battlePassPoints = 0;        // "4010"
  // Takes over the balances that the backend's answer names.
  void UpdateBalances(const Json& balances);
  void CurrencyUpdateInvoke() { currencyUpdated(); }
  Event<> currencyUpdated;
  Event<> possessionsChanged;  // balances or cards, by others, by time or on another device

  // --- Games and ratings ---
  int gamesPlayed = 0, casualGamesPlayed = 0, leagueGamesPlayed = 0, eventGamesPlayed = 0;
  int gameWins = 0, casualGameWins = 0, leagueGameWins = 0, eventGameWins = 0;
  // Until a league match or two casual ones; then they may build decks and trade.
  bool IsBeginner() const { return leagueGamesPlayed == 0 && casualGamesPlayed < 2; }
  int64_t casualEloRating = 0, leagueEloRating = 0, eventEloRating = 0;
  int64_t currentScore = 0, currentEventScore = 0;
  bool leagueRewardToClaim = false;
  LeagueRules leagueRules;  // of the current league

  // --- Rewards, trading, adverts ---
  bool leveledUp = false;  // rewards of XP levels wait to be claimed
  bool initialLevelUpPackOpened = false;
  bool doubleRewards = false;
  bool battlePassOwned = false;
  std::string referralCode;   // the player's own
  std::string referrersCode;  // of whoever brought this player
  int64_t tradeBanEndTimestamp = 0;
  bool tradeBanned = false;
  bool proTrader = false;
  int64_t proTraderTime = 0;
  bool interstitialsEnabled = false;
  int64_t lastShownInterstitial = 0;  // epoch milliseconds
  void Take(const PlayerStatus& status);
  void CheckProTraderStatus();
  bool HasUnlockedTrading() const;
  bool EligibleForInterstitials() const;
  bool ShouldShowInterstitial() const;

  // --- Collection and decks ---
  std::vector<int> favouriteCmids;
  std::vector<std::string> ownedNonConsumableIds;  // keys of cosmetics
  std::optional<RWDeck> deck;                      // that matches are played with
  std::string SelectedDeckKey() const;
  void SetSelectedDeckKey(const std::string& key);
  std::string SelectedTauntCategoryKey() const;
  void SetSelectedTauntCategoryKey(const std::string& key);

  // --- How battles look ---
  bool vfxEnabled = true;
  bool targetingLineEnabled = true;
  bool comboAnimsEnabled = true;
  bool abilityHighlightsEnabled = true;
  bool isFullCardZoomV2 = false;
  bool screenShakeEnabled = false;

 private:
  std::optional<std::string> givenNickname;
  std::map<std::type_index, std::shared_ptr<void>> things;
};
