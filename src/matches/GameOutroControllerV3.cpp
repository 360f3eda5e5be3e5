#include "matches/GameOutroControllerV3.h"

#include "account/CustomerManager.h"
#include "app/AnalyticsManager.h"
#include "app/Localised.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "matches/RewardRow.h"
#include "services/Services.h"
#include "ui/audio/Sounds.h"
#include "ui/navigation/SceneUtilities.h"

namespace {

Registered<GameOutroControllerV3> registered;

using GameType = GameStaticData::GameType;
using GameEndState = GameStaticData::GameEndState;
using WinCondition = GameOutcome::WinCondition;

constexpr const char* coins = "0";

bool IsCasual(GameType type) {
  return type == GameType::CASUAL || type == GameType::CASUALLOW || type == GameType::CASUALHIGH;
}

const char* ProblemOf(GameEndState state) {
  switch (state) {
    case GameEndState::CONCEDED:
      return "You conceded!";
    case GameEndState::OPPONENT_CONCEDED:
      return "Opponent conceded!!";
    case GameEndState::DISCONNECTED:
      return "You disconnected!";
    case GameEndState::OPPONENT_DISCONNECTED:
      return "Opponent disconnected!";
    case GameEndState::STARTED_ANOTHER_GAME:
      return "Your account has joined a game o";
    default:
      return "";
  }
}

const char* TypeName(GameType type, bool isPractice) {
  if (isPractice) return "Practice Match";
  if (type == GameType::LEAGUE) return "League";
  if (type == GameType::EVENT) return "Event";
  return type == GameType::FRIEND ? "Friend" : "Casual";
}

// As the analytics know them.
std::string AnalyticsName(GameType type) {
  if (IsCasual(type)) return "Casual";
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

template <class Map>
auto EntryOf(const Map& map, const std::string& key) {
  const auto* found = map.Find(key);
  return found ? std::optional(*found) : std::nullopt;
}

}  // namespace

void GameOutroControllerV3::Bind(Binder& bind) {
  bind("resultView", resultView)("rewardsView", rewardsView)("loadingSpinner", loadingSpinner);
  bind("noInternetView", noInternetView)("buttonsContainer", buttonsContainer)("nextButton", nextButton);
  bind("resultLabel", resultLabel)("problemText", problemText)("matchTypeText", matchTypeText);
  bind("roundsLabel", roundsLabel)("scoreRow", scoreRow)("scoreLabel", scoreLabel);
  bind("capCountdownLabel", capCountdownLabel)("xpRow", xpRow)("coinsRow", coinsRow);
  bind.Action("NextButtonPressed", &GameOutroControllerV3::NextButtonPressed);
  bind.Action("RetryButtonPressed", &GameOutroControllerV3::RetryButtonPressed);
  bind.Action("HomeButtonPressed", &GameOutroControllerV3::HomeButtonPressed);
}

void GameOutroControllerV3::Start() {
  gameConfig = GameStaticData::gameConfig;
  gameOutcome = GameStaticData::gameOutcome;
  if (!gameConfig || !gameOutcome) return;
  hasRewards = !gameConfig->isPracticeGame && gameConfig->gameType != GameType::FRIEND;
  nextButton->object().SetActive(hasRewards);
  ShowResult();
  ReportResult();
}

void GameOutroControllerV3::OnDestroy() { GameStaticData::ClearData(); }

void GameOutroControllerV3::ShowResult() {
  const bool won = gameOutcome->gameWon;
  resultLabel->SetText(Localised::Of(won ? "Victory" : "Defeat"));
  problemText->SetText(Localised::Of(ProblemOf(gameConfig->gameEndState)));
  matchTypeText->SetText(Localised::Of(TypeName(gameConfig->gameType, gameConfig->isPracticeGame)));
  const auto roundsWon =
      std::ranges::count_if(gameOutcome->rounds, [](const auto& round) { return round.second > 0; });
  roundsLabel->SetText(fmt::format("{} : {}", roundsWon, gameOutcome->rounds.size() - roundsWon));
  Sounds::Play(won ? "Victory" : "Defeat");
  resultLabel->object().rect.SetScale(0.2f);
  TweenTo(resultLabel->object(), Property::Scale, 1, 0.5).Ease(Easing::OutBack);
}

// --- The report ---

void GameOutroControllerV3::ReportResult() {
  noInternetView->SetActive(false);
  if (gameConfig->isPracticeGame || gameConfig->gameID.empty()) return UpdateUIWithData();
  if (!Services::Current().network->Reachable()) return noInternetView->SetActive(true);
  loadingSpinner->SetActive(true);
  const bool lostByTimeout = gameOutcome->winCondition == WinCondition::TIMEOUT && !gameOutcome->gameWon;
  lostByTimeout ? CheckGameStatus() : CallBattleEnd();
}

// A match that the backend knows to be void is no match lost.
void GameOutroControllerV3::CheckGameStatus() {
  Send<BattleStatusRequest>(gameConfig->gameID).Then(this, [this](const auto& request) {
    if (request->succeeded && request->answer.status == "VOID")
      gameOutcome->winCondition = WinCondition::ROOM_CLOSED;
    CallBattleEnd();
  });
}

void GameOutroControllerV3::CallBattleEnd() {
  const bool won = gameOutcome->gameWon;
  const WinCondition how = gameOutcome->winCondition;
  const BattleEndRequest::Report report{
      .gameID = gameConfig->gameID,
      .conceded = !won && (how == WinCondition::CONCEDE || how == WinCondition::STARTED_ANOTHER_GAME),
      .opponentConceded = won && how == WinCondition::CONCEDE,
      .opponentDisconnected = won && how == WinCondition::TIMEOUT,
      .host = gameConfig->host,
      .won = won,
      .deckUsed = gameConfig->deckUsed};
  Send<BattleEndRequest>(report, *gameOutcome).Then(this, [this](const auto& request) {
    CountOnce();
    request->succeeded ? BattleEnded(*request) : BattleEndFailed(*request);
  });
}

// However often the report is sent.
void GameOutroControllerV3::CountOnce() {
  if (std::exchange(hasCounted, true) || !Customer::Instance()) return;
  const bool won = gameOutcome->gameWon;
  const bool conceded = !won && gameOutcome->winCondition == WinCondition::CONCEDE;
  if (gameConfig->isBotGame && !conceded) CustomerManager::Instance()->UpdateBotDifficulty(won);
  CustomerManager::Instance()->SetGameInactive();
  AnalyticsManager::GameEnded(AnalyticsName(gameConfig->gameType), won, gameConfig->isBotGame,
                              AnalyticsName(gameOutcome->winCondition));
}

void GameOutroControllerV3::BattleEnded(const BattleEndRequest& request) {
  battleEndResponse = request.answer;
  LogInfo("Match ended: {}", gameOutcome->gameWon ? "won" : "lost");
  UpdateRatings();
  UpdateUIWithData();
}

void GameOutroControllerV3::BattleEndFailed(const BattleEndRequest& request) {
  constexpr int mostResends = 3;
  loadingSpinner->SetActive(false);
  if (request.IsUnanswered()) return noInternetView->SetActive(true);
  const int code = request.error.code;
  const bool otherResult = code == BattleEndRequest::youLost || code == BattleEndRequest::youWon;
  if (otherResult) {
    gameOutcome->gameWon = code == BattleEndRequest::youWon;
    ShowResult();
  }
  if ((!otherResult && code != 401 && code != 500) || ++resends > mostResends) return UpdateUIWithData();
  loadingSpinner->SetActive(true);
  After(resends, [this] { CallBattleEnd(); });
}

void GameOutroControllerV3::UpdateRatings() const {
  Customer* customer = Customer::Instance();
  if (!customer) return;
  const auto& rating = battleEndResponse.ratingElo;
  const auto& score = battleEndResponse.score;
  const GameType type = gameConfig->gameType;
  if (rating && IsCasual(type)) customer->casualEloRating = rating->newValue;
  if (rating && type == GameType::LEAGUE) customer->leagueEloRating = rating->newValue;
  if (rating && type == GameType::EVENT) customer->eventEloRating = rating->newValue;
  if (score && type == GameType::LEAGUE) customer->currentScore = score->newValue;
  if (score && type == GameType::EVENT) customer->currentEventScore = score->newValue;
}

// --- What it brought ---

void GameOutroControllerV3::UpdateUIWithData() {
  loadingSpinner->SetActive(false);
  if (std::exchange(isTold, true)) return;
  if (hasRewards) {
    CustomerManager::Instance()->UpdateCustomerCurrency();
    const BattleLimitDetail limit = battleEndResponse.limit.value_or(BattleLimitDetail());
    const BattleCapDetail cap = battleEndResponse.cap.value_or(BattleCapDetail());
    const BattleRewards rewards = battleEndResponse.rewards.value_or(BattleRewards());
    xpRow->Show(battleEndResponse.xp, limit.xp, cap.xp > 0);
    coinsRow->Show(EntryOf(rewards.currency, coins).value_or(0), EntryOf(limit.currency, coins),
                   cap.currency.contains(coins));
    ShowCaps();
    scoreRow->SetActive(battleEndResponse.score.has_value());
    if (const auto& score = battleEndResponse.score)
      scoreLabel->SetText(
          fmt::format("{}  ({}{})", score->newValue, score->diff < 0 ? "" : "+", score->diff));
  }
  buttonsContainer->SetActive(true);
  auto& group = buttonsContainer->GetOrAdd<CanvasGroup>();
  group.opacity = 0;
  TweenTo(group, Property::Opacity, 1, 0.5);
}

void GameOutroControllerV3::ShowCaps() {
  if (!battleEndResponse.cap) return;
  const int64_t seconds =
      std::max<int64_t>(battleEndResponse.cap->periodEndEpoch - world().clock.UtcNow() / 1000, 0);
  capCountdownLabel->SetText(
      seconds >= 3600
          ? Localised::Of("REWARDS RESET IN [NUMBER]H [NUMBER]M", seconds / 3600, seconds / 60 % 60)
          : Localised::Of("REWARDS RESET IN [NUMBER]M [NUMBER]S", seconds / 60, seconds % 60));
}

Routine GameOutroControllerV3::PlayRewards() {
  co_await Seconds(0.3);
  co_await xpRow->Play();
  co_await coinsRow->Play();
}

// --- Buttons ---

// First to the rewards, then home.
void GameOutroControllerV3::NextButtonPressed() {
  if (!hasRewards || rewardsView->ActiveSelf()) return HomeButtonPressed();
  resultView->SetActive(false);
  rewardsView->SetActive(true);
  StartRoutine(PlayRewards());
}

void GameOutroControllerV3::RetryButtonPressed() { ReportResult(); }

void GameOutroControllerV3::HomeButtonPressed() {
  Services::Current().rooms->LeaveRoom();
  SceneUtilities::LoadHomeScreen();
}
