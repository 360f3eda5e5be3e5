#pragma once
#include <cstdint>
#include <functional>
#include <string>

#include "engine/data/Json.h"

// Sends the game's events to the analytics services. Nothing here ever fails towards the caller.
class AnalyticsManager {
 public:
  // What the player has played, for events that tell it. The account layer says how to ask.
  struct Games {
    int played = 0, won = 0;
  };
  static void CountGames(std::function<Games()> ask);

  // To every service. With a variant, the parameter "ab_variant" is added.
  static void SendGenericAnalyticsEvent(const std::string& name, Json parameters = Json::object(),
                                        const std::string& abTestParameter = {});
  static void SendAttributionEvent(const std::string& name, const Json& parameters = Json::object());

  static void GameLoadingStep(const std::string& step);
  static void PlayerLoadingStep(const std::string& step);
  static void ScreenView(const std::string& scene);

  static void GameStarted(const std::string& gameType, bool isBotGame, double waitTime);
  static void GameEnded(const std::string& gameType, bool won, bool isBotGame,
                        const std::string& winCondition);
  static void MatchmakingCancelled(const std::string& status, const std::string& gameType, double waitTime);
  static void TutorialCompleted();

  static void ContentShared(const std::string& what, const std::string& content);
  static void CurrencyGained(const std::string& category, const std::string& currencyID,
                             const std::string& name, int64_t quantity, const std::string& location,
                             const std::string& reason);
  static void ProductViewed(const std::string& productName, const std::string& productID,
                            const std::string& currencyType, const std::string& location);
  static void VirtualProductPurchased(const std::string& productName, const std::string& productID,
                                      const std::string& currency, int64_t value);

  static void AdOpportunity(const std::string& platform, const std::string& placement,
                            const std::string& adView);
  static void AdLoadStarted(const std::string& platform);
  static void AdLoadFailed(const std::string& platform, const std::string& placement,
                           const std::string& error);
  static void AdWatchStarted(const std::string& platform, const std::string& placement,
                             const std::string& adView);
  static void AdWatched(const std::string& platform, const std::string& placement, const std::string& adView);
  static void AdWatchFailed(const std::string& platform, const std::string& placement,
                            const std::string& error);
};
