#include "app/AnalyticsManager.h"

#include <algorithm>
#include <cctype>

#include "engine/core/World.h"
#include "services/Services.h"

namespace {

using Service = Analytics::Service;

void Send(Service service, const std::string& name, const Json& parameters = Json::object()) {
  if (Services::Opened()) Services::Current().analytics.Send(service, name, parameters);
}
void ToBoth(const std::string& name, const Json& parameters) {
  Send(Service::Attribution, name, parameters);
  Send(Service::Analytics, name, parameters);
}

using Games = AnalyticsManager::Games;
struct GamesSource {
  std::function<Games()> ask;
};
Games GamesOfPlayer() {
  const auto& ask = World::Current().Get<GamesSource>().ask;
  return ask ? ask() : Games();
}

const char* TextOf(bool value) { return value ? "true" : "false"; }

std::string EndingFor(std::string placement) {
  std::transform(placement.begin(), placement.end(), placement.begin(),
                 [](unsigned char c) { return c == ' ' ? '_' : static_cast<char>(std::tolower(c)); });
  return placement;
}

}  // namespace

void AnalyticsManager::CountGames(std::function<Games()> ask) {
  World::Current().Get<GamesSource>().ask = std::move(ask);
}

void AnalyticsManager::SendGenericAnalyticsEvent(const std::string& name, Json parameters,
                                                 const std::string& abTestParameter) {
  if (!parameters.is_object()) parameters = Json::object();
  if (!abTestParameter.empty()) parameters["ab_variant"] = abTestParameter;
  for (const Service service : {Service::Analytics, Service::Attribution, Service::Engine})
    Send(service, name, parameters);
}

void AnalyticsManager::SendAttributionEvent(const std::string& name, const Json& parameters) {
  Send(Service::Attribution, name, parameters);
}

void AnalyticsManager::GameLoadingStep(const std::string& step) {
  SendGenericAnalyticsEvent("game_loading_step", {{"step_name", step}});
}
void AnalyticsManager::PlayerLoadingStep(const std::string& step) {
  SendGenericAnalyticsEvent("player_loading_step", {{"step_name", step}});
}
void AnalyticsManager::ScreenView(const std::string& scene) {
  Send(Service::Analytics, "screen_view", {{"screen_name", scene}});
}

void AnalyticsManager::GameStarted(const std::string& gameType, bool isBotGame, double) {
  const Games games = GamesOfPlayer();
  Send(Service::Attribution, "game_start", {{"game_type", gameType}, {"is_bot", TextOf(isBotGame)}});
  Send(Service::Analytics, "level_start",
       {{"level_name", gameType},
        {"is_bot_game", isBotGame},
        {"games_played", games.played},
        {"games_won", games.won}});
}

void AnalyticsManager::GameEnded(const std::string& gameType, bool won, bool isBotGame,
                                 const std::string& winCondition) {
  const Games games = GamesOfPlayer();
  Send(Service::Attribution, "game_end",
       {{"game_type", gameType},
        {"is_bot", TextOf(isBotGame)},
        {"game_won", TextOf(won)},
        {"game_win_condition", winCondition}});
  Send(Service::Analytics, "level_end",
       {{"level_name", gameType},
        {"success", won},
        {"is_bot_game", isBotGame},
        {"games_played", games.played},
        {"games_won", games.won},
        {"win_condition", winCondition}});
}

void AnalyticsManager::MatchmakingCancelled(const std::string& status, const std::string& gameType,
                                            double waitTime) {
  ToBoth("matchmaking_cancelled", {{"status", status}, {"game_type", gameType}, {"wait_time", waitTime}});
}

void AnalyticsManager::TutorialCompleted() {
  Send(Service::Attribution, "af_tutorial_completion");
  Send(Service::Analytics, "tutorial_complete");
}

void AnalyticsManager::ContentShared(const std::string& what, const std::string& content) {
  Send(Service::Attribution, "af_share", {{"af_description", what}, {"af_content", content}});
}

void AnalyticsManager::CurrencyGained(const std::string& category, const std::string& currencyID,
                                      const std::string& name, int64_t quantity, const std::string& location,
                                      const std::string& reason) {
  ToBoth("currency_gained", {{"category", category},
                             {"name", name},
                             {"currencyID", currencyID},
                             {"quantity", quantity},
                             {"reason_gained", reason},
                             {"location", location}});
}

void AnalyticsManager::ProductViewed(const std::string& productName, const std::string& productID,
                                     const std::string& currencyType, const std::string& location) {
  Send(Service::Attribution, "product_viewed",
       {{"af_content_type", "product"},
        {"af_content", productName},
        {"af_content_id", productID},
        {"af_content_source", location},
        {"af_currency_type", currencyType}});
  Send(Service::Analytics, "view_item",
       {{"item_name", productName}, {"item_id", productID}, {"currency_type", currencyType}});
}

void AnalyticsManager::VirtualProductPurchased(const std::string& productName, const std::string& productID,
                                               const std::string& currency, int64_t value) {
  Send(Service::Attribution, "af_spent_credits",
       {{"af_content", productName},
        {"af_content_id", productID},
        {"af_in_game_currency", currency},
        {"af_price", std::to_string(value)}});
  Send(Service::Analytics, "spend_virtual_currency",
       {{"item_id", productID},
        {"item_name", productName},
        {"virtual_currency_name", currency},
        {"value", value}});
}

void AnalyticsManager::AdOpportunity(const std::string& platform, const std::string& placement,
                                     const std::string& adView) {
  Send(Service::Analytics, "ad_opportunity_" + EndingFor(placement),
       {{"ad_platform", platform}, {"ad_view", adView}});
  Send(Service::Analytics, "ad_opportunity",
       {{"ad_platform", platform}, {"ad_unit_name", placement}, {"ad_view", adView}});
}
void AnalyticsManager::AdLoadStarted(const std::string& platform) {
  Send(Service::Analytics, "ad_load_started", {{"ad_platform", platform}});
}
void AnalyticsManager::AdLoadFailed(const std::string& platform, const std::string& placement,
                                    const std::string&) {
  Send(Service::Analytics, "ad_load_failed", {{"ad_platform", platform}, {"ad_unit_name", placement}});
}
void AnalyticsManager::AdWatchStarted(const std::string& platform, const std::string& placement,
                                      const std::string& adView) {
  Send(Service::Attribution, "af_ad_view",
       {{"af_adrev_ad_type", "reward"}, {"af_ad_platform", platform}, {"af_ad_name", placement}});
  Send(Service::Analytics, "ad_watch_started",
       {{"ad_platform", platform}, {"ad_unit_name", placement}, {"ad_view", adView}});
  Send(Service::Analytics, "ad_watch_started_" + EndingFor(placement),
       {{"ad_platform", platform}, {"ad_view", adView}});
}
void AnalyticsManager::AdWatched(const std::string& platform, const std::string& placement,
                                 const std::string&) {
  Send(Service::Analytics, "ad_impression", {{"ad_platform", platform}, {"ad_unit_name", placement}});
}
void AnalyticsManager::AdWatchFailed(const std::string& platform, const std::string& placement,
                                     const std::string& error) {
  Send(Service::Analytics, "ad_watch_failed",
       {{"ad_platform", platform}, {"ad_unit_name", placement}, {"error_message", error}});
}
