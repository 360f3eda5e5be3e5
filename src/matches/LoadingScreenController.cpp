#include "matches/LoadingScreenController.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "social/avatars/PlayerNonconImageLoader.h"
#include "ui/effects/JumpingLetters.h"
#include "ui/images/TarvoRawImage.h"

namespace {
Registered<LoadingScreenController> registered;
}

void LoadingScreenController::Bind(Binder& bind) {
  LoadingScreenControllerV2::Bind(bind);
  bind("backgroundImage", backgroundImage)("searchTimeText", searchTimeText);
}

void LoadingScreenController::Opened() {
  LoadingScreenControllerV2::Opened();
  Every(1, [this] { UpdateSearchTime(); });
}

void LoadingScreenController::SetupPlayerVisualAssets() {
  PlayerNonconImageLoader::LoadBackgroundImage(*backgroundImage);
}

void LoadingScreenController::ShowStatus(const std::string& text) {
  statusLabel->object().Get<Text>()->SetText(Localised::Of(text));
}

void LoadingScreenController::UpdateSearchTime() {
  searchTimeText->SetText({++searchTime, ClockText, 3600 - 1});
}

std::string LoadingScreenController::ClockText(int64_t searchTime) {
  constexpr int64_t hiddenFor = 30;
  return searchTime < hiddenFor ? "" : fmt::format("{}:{:02}", searchTime / 60 % 60, searchTime % 60);
}

const char* LoadingScreenController::TitleOf(GameType type) const {
  const bool isOther = type != GameType::CASUAL && GameStaticData::IsCasual(type);
  return isOther || type == GameType::EVENT ? "SEARCHING" : LoadingScreenControllerV2::TitleOf(type);
}

bool LoadingScreenController::IsNewPlayer(GameType gameType) const {
  const Customer& me = *Customer::Instance();
  const auto botGames = [](const char* key) { return RemoteConfigVariablesManager::GetIntVariable(key); };
  if (IsOneOf(gameType, GameType::CASUAL, GameType::BEGINNER))
    return me.casualGamesPlayed <= botGames("casualBotGames");
  return gameType == GameType::LEAGUE && me.leagueGamesPlayed <= botGames("leagueBotGames");
}

std::optional<int> LoadingScreenController::SecondsToBot(GameType gameType) const {
  const MultiplayerConfig& config = GameStaticData::multiplayerConfig;
  if (gameType == GameType::CASUAL) return config.casual_opponent_timeout;
  if (!config.bots_enabled) return {};
  if (gameType != GameType::LEAGUE) return 0;
  return GameStaticData::GetThreshold(gameType, "bot")
      ->ValueFor(static_cast<double>(Customer::Instance()->currentScore));
}
