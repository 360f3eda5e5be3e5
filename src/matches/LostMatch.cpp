#include "matches/LostMatch.h"

#include "account/CustomerManager.h"
#include "app/LocalisationManager.h"
#include "battle/engine/match/PlayerMatchServices.h"
#include "battle/requests/BattleRequests.h"
#include "cards/db/DatabaseManager.h"
#include "engine/core/World.h"
#include "matches/MatchmakingManager.h"
#include "services/Services.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

constexpr double longestEntry = 15;  // as long as the room keeps the place

// It must not be the lobby's manager that hears of the room.
Routine Rejoin(std::string gameID, bool& isInside, bool& isRefused) {
  struct Entry : Referable {
    bool failed = false;
  } entry;
  const World& world = World::Current();
  MatchRooms& rooms = *Services::Current().rooms;
  const double end = world.clock.time + longestEntry;
  rooms.joinRoomFailed.Add(&entry, [&entry](int, const std::string&) { entry.failed = true; });
  MatchmakingManager::Instance()->SetEnabled(false);
  const auto isDone = [&] { return rooms.Room() || entry.failed || world.clock.time >= end; };
  while (!isDone()) {  // the line may break on the way back, too
    if (!rooms.IsConnected()) MatchmakingManager::Instance()->ConnectAndJoinLobby();
    co_await Until([&] { return rooms.IsConnected() || isDone(); }, 1);
    if (!rooms.IsConnected()) continue;
    rooms.RejoinRoom(gameID);
    co_await Until([&] { return !rooms.IsConnected() || isDone(); });
  }
  isInside = rooms.Room() != nullptr;
  isRefused = entry.failed;
  if (!isInside) rooms.LeaveRoom();
}

// As far as the match was played on this device.
void RestoreOutcome(const LiveMatchRecord& match, bool won) {
  const auto outcome = std::make_shared<GameOutcome>();
  outcome->gameWon = won;
  outcome->winCondition = GameOutcome::WinCondition::TIMEOUT;
  for (const auto& [key, turn] : match.playerData.turnData) {
    const std::string round = key.substr(0, key.find('-'));
    if (!turn.summary.IsWritten() || !match.playerData.roundData.contains("r" + round)) continue;
    outcome->turnPlayerScores[key] = static_cast<int>(turn.summary.myScore);
    outcome->roundPlayerScores[round] += static_cast<int>(turn.summary.myScore);
    outcome->rounds[round] += static_cast<int>(turn.summary.myScore - turn.summary.oppScore);
  }
  GameStaticData::gameOutcome = outcome;
  GameConfig& config = *GameStaticData::gameConfig;
  config.gameEndState =
      won ? GameStaticData::GameEndState::OPPONENT_DISCONNECTED : GameStaticData::GameEndState::DISCONNECTED;
  config.deckUsed.clear();
  for (const std::string& code : match.playerData.deck)
    if (const CardModel card = DatabaseManager::GetCardModelWithCode(code))
      config.deckUsed.push_back(card->id);
}

// Nobody would know any more which match is meant.
bool IsForgotten(const LiveMatchRecord& match) {
  constexpr int64_t hour = 3600'000;
  int64_t last = 0;  // of its turns
  for (const auto& [key, turn] : match.playerData.turnData) last = std::max(last, turn.drawn);
  return last > 0 && World::Current().clock.UtcNow() - last > hour;
}

}  // namespace

// For the other player the match may have gone on, or still does when the room has only not answered in time.
Routine LostMatch::ShowEnd(LiveMatchRecord match, bool isRoomGone, bool& isShown) {
  const auto status = co_await Send<BattleStatusRequest>(match.gameID);
  const BattleStatusResponse& end = status->answer;
  const bool isOver = isRoomGone || end.status == "COMPLETED" || end.status == "VOID";
  if (!status->HasAnswer() || !isOver) co_return;  // the next start asks again
  PlayerMatchServices().KeepMatch(nullptr);
  if (end.status != "COMPLETED") {
    if (end.status != "VOID") Send<BattleAbortRequest>(match.gameID, Json{{"reason", "gameRoomClosed"}});
    if (!IsForgotten(match))
      CanvasOverlay::ShowErrorMessage(LocalisationManager::GetLocalisedText("LK_VOID_CONNECTION"));
    co_return;
  }
  match.Restore();
  RestoreOutcome(match, match.host ? end.hostWon : end.guestWon);
  World::Current().scenes.Load("MatchResultScene");
  isShown = true;
}

Routine LostMatch::TakeUp(bool& isTakenUp) {
  const auto match = PlayerMatchServices::LostMatch();
  if (!match) co_return;
  bool isRoomGone = false;
  co_await Rejoin(match->gameID, isTakenUp, isRoomGone);
  if (!isTakenUp) {
    co_await ShowEnd(*match, isRoomGone, isTakenUp);
    co_return CustomerManager::Instance()->SetOnlineStatus(OnlineStatus::Online);
  }
  CustomerManager::Instance()->SetOnlineStatus(OnlineStatus::Busy);
  match->Restore();
  World::Current().scenes.Load(GameStaticData::multiplayerConfig.gameSceneName);
}
