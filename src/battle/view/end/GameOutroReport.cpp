// How the end screen reports the result.
#include "account/CustomerManager.h"
#include "app/AnalyticsManager.h"
#include "battle/view/end/GameOutroControllerV3.h"
#include "engine/data/Unicode.h"
#include "matches/ResultReports.h"
#include "matches/leagues/LeagueRequests.h"
#include "services/Services.h"

namespace {

using GameType = GameStaticData::GameType;
using WinCondition = GameOutcome::WinCondition;

// As the analytics know them.
std::string AnalyticsName(GameType type) {
  if (GameStaticData::IsCasual(type)) return "Casual";
  if (type == GameType::LEAGUE) return "League";
  if (type == GameType::FRIEND) return "Friend";
  if (type == GameType::TUTORIAL) return "Tutorial";
  return type == GameType::BEGINNER ? "New Player Bot" : "";
}

std::string AnalyticsName(WinCondition condition) {
  if (condition == WinCondition::STANDARD) return "Standard";
  if (condition == WinCondition::CONCEDE) return "Concede";
  return condition == WinCondition::TIMEOUT ? "Timeout" : "";
}

Json BodyOf(const GameConfig& config, const GameOutcome& outcome) {
  const bool won = outcome.gameWon;
  const WinCondition how = outcome.winCondition;
  return BattleEndRequest::BodyOf(
      {.gameID = config.gameID,
       .conceded = !won && (how == WinCondition::CONCEDE || how == WinCondition::STARTED_ANOTHER_GAME),
       .opponentConceded = won && how == WinCondition::CONCEDE,
       .opponentDisconnected = won && how == WinCondition::TIMEOUT,
       .host = config.host,
       .won = won,
       .deckUsed = config.deckUsed},
      outcome);
}

}  // namespace

// Once more, or further if it is still on its way.
void GameOutroControllerV3::Report() {
  SetOffline(false);
  if (!report.Running()) report = StartRoutine(StartEndpointCalls());
}

// The report waits for the connection as long as it takes; the player needn't.
void GameOutroControllerV3::Update() {
  constexpr double patience = 2, longest = 8;  // for a line that stays silent
  const double now = world().clock.time;
  if (Services::Current().network->Reachable()) {
    if (std::exchange(offlineSince, {}) && noInternetView->ActiveSelf()) Report();
    if (isReporting && now - reportingSince > longest) SetOffline(true);
  } else if (!offlineSince) {
    offlineSince = now;
  } else if (isReporting && now - *offlineSince > patience) {
    SetOffline(true);
  }
}

Routine GameOutroControllerV3::StartEndpointCalls() {
  if (gameConfig->isPracticeGame || gameConfig->gameID.empty()) co_return UpdateUIWithData();
  co_await PrepareReport();
  const auto told = co_await Customer::Instance()->Get<ResultReports>().Send(
      gameConfig->gameID, BodyOf(*gameConfig, *gameOutcome));
  if (!told.HasAnswer()) co_return SetOffline(true);
  TakeResult(told);
  CountOnce();
  AnalyticsManager::GameEnded(AnalyticsName(gameConfig->gameType), gameOutcome->gameWon,
                              gameConfig->isBotGame, AnalyticsName(gameOutcome->winCondition));
  if (gameConfig->gameType == GameType::LEAGUE && battleEndResponse.score) {
    const auto season = co_await Send<LeagueStatusRequest>();
    // Where the match counted may be over by now.
    if (season->succeeded && !season->answer.empty() && !season->answer.front().unclaimedReward)
      leagueStatusDetail = season->answer.front();
  }
  UpdateUIWithData();
}

// As the backend counts the match; then this device's reason may be wrong, too.
void GameOutroControllerV3::TakeResult(const ResultReports::Told& told) {
  const bool isVoid = told.end->succeeded && told.end->answer.status == "VOID";
  hasRewards = hasRewards && told.end->succeeded && !isVoid;
  if (told.end->succeeded) {
    LogInfo("Match ended: {}", isVoid ? "void" : told.won ? "won" : "lost");
    battleEndResponse = told.end->answer;
  }
  if (!isVoid && gameOutcome->gameWon == told.won) return;
  gameOutcome->gameWon = told.won && !isVoid;
  gameOutcome->winCondition = isVoid ? WinCondition::ROOM_CLOSED : WinCondition::STANDARD;
  gameConfig->gameEndState = GameStaticData::GameEndState::DEFAULT;
  SetErrorMessage();
}

Routine GameOutroControllerV3::PrepareReport() {
  if (gameConfig->gameType == GameType::TUTORIAL)
    co_await Send<BattleStartRequest>(BattleStartRequest::Match{.gameID = gameConfig->gameID,
                                                                .host = gameConfig->host,
                                                                .ai = gameConfig->isBotGame,
                                                                .channel = RatingChannel::Casual,
                                                                .tutorial = true,
                                                                .deckUsed = gameConfig->deckUsed});
  if (gameOutcome->winCondition != WinCondition::TIMEOUT || gameOutcome->gameWon) co_return;
  if (!Services::Current().network->Reachable()) co_return;
  // The player may leave before the answer is there.
  Customer::Instance()->Get<ResultReports>().Keep(gameConfig->gameID, BodyOf(*gameConfig, *gameOutcome));
  // A match that the backend knows to be void is no match lost.
  const auto match = co_await Send<BattleStatusRequest>(gameConfig->gameID);
  if (match->succeeded && match->answer.status == "VOID")
    gameOutcome->winCondition = WinCondition::ROOM_CLOSED;
}

// However often the report is sent.
void GameOutroControllerV3::CountOnce() {
  if (std::exchange(hasCounted, true) || !Customer::Instance()) return;
  const bool won = gameOutcome->gameWon;
  const bool conceded = !won && gameOutcome->winCondition == WinCondition::CONCEDE;
  if (gameConfig->isBotGame && !conceded) CustomerManager::Instance()->UpdateBotDifficulty(won);
  CustomerManager::Instance()->SetGameInactive();
  if (gameConfig->gameType != GameType::TUTORIAL)
    AnalyticsManager::SendGenericAnalyticsEvent(
        "af_game_played",
        {{"af_game_type", ToUpper(std::string(GameStaticData::NameOf(gameConfig->gameType)))}});
}

void GameOutroControllerV3::SetReporting(bool reporting) {
  isReporting = reporting;
  reportingSince = world().clock.time;
  loadingSpinner->SetActive(reporting && shownWin);
}

// The result is shown as this device knows it; it is sent again as soon as the player is home and online.
void GameOutroControllerV3::SetOffline(bool offline) {
  SetReporting(!offline);
  noInternetView->SetActive(offline);
  if (!offline) return;
  CountOnce();
  hasUpdatedUI = true;
}
