// The watch over both connections of a live match: every way in which one can break has an end here.
#include "battle/engine/live/MultiplayerController.h"
#include "battle/engine/match/GameMaster.h"
#include "engine/data/Log.h"

using WinCondition = GameOutcome::WinCondition;
using GameState = MatchState::GameState;

// On a slow line there is always something on its way, and a dead one is noticed after twelve seconds.
bool MultiplayerController::IsHeard() const {
  constexpr double longestWay = 13;
  return disconnectFlowTriggered || (InRoom() && (rooms.IsHeard() || unheard > longestWay));
}

void MultiplayerController::MultiplayerUpdate() {
  unheard = InRoom() && !rooms.IsHeard() ? unheard + clock.delta / clock.scale : 0;
  if (reconnectTime && clock.time >= *reconnectTime) {
    reconnectTime.reset();
    Reconnect();
  }
  for (const auto step : {&MultiplayerController::WatchOpponent, &MultiplayerController::WatchProgress,
                          &MultiplayerController::WaitForOpponent})
    if (!gameMaster.gameOver) (this->*step)();
}

// --- The opponent's connection ---

const RoomPlayer* MultiplayerController::Opponent() const {
  return rooms.Room() ? rooms.Room()->Find(opponentNumber) : nullptr;
}

void MultiplayerController::WatchOpponent() {
  // Who left on the way to the table, or before a killed game came back to it, has no place in the room any
  // more; the backend knows whose fault it was.
  if (!setup && InRoom() && gameMaster.gameSetup && !gameMaster.isReplaying) return OppQuit("");
  if (!setup) return;
  if (InRoom() && !Opponent()) return OppQuit("");
  heartbeatTime += clock.delta;
  if (heartbeatTime >= 3) {
    heartbeatTime = 0;
    SendHeartbeat();
  }
  const RoomPlayer* opponent = Opponent();
  if (opponent && !opponent->isInactive) opponentLastHeartbeat += clock.delta;
  const float limit = config.HeartbeatTimeout();
  if (opponentLastHeartbeat > limit)
    OppQuit(fmt::format("Heartbeat Timeout - {} - {}", opponentLastHeartbeat, limit));
}

// What both have placed still decides: only when the match can't go on without him has the opponent lost it
// by leaving. He may also have seen its end before this device.
void MultiplayerController::OppQuit(const std::string& reason) {
  if (!GoesOnAlone()) AskWhoIsAway(reason);
}

// Only the operator knows, and until it says so the match goes on.
void MultiplayerController::AskWhoIsAway(const std::string& reason) {
  constexpr double pause = 3;
  if (clock.time < nextQuestion) return;
  nextQuestion = std::numeric_limits<double>::infinity();
  const auto take = [this, alive = Ref(this), reason](const BattleStatusResponse* answer) {
    if (!alive || gameMaster.gameOver) return;
    nextQuestion = clock.time + pause;
    if (!answer || !IsOneOf(answer->status, "COMPLETED", "VOID")) return;
    const bool won = answer->WonBy(gameMaster.Services().CustomerId());
    if (won) DeclareTimeoutWin();
    if (!reason.empty()) diagnostics.Disconnect(!won, reason);
    gameMaster.GameOver(won, answer->status == "VOID" ? WinCondition::ROOM_CLOSED : WinCondition::TIMEOUT);
  };
  gameMaster.Services().AskHowItStands(gameMaster.gameID, take);
}

bool MultiplayerController::GoesOnAlone() const {
  return !NeedsOpponentsMove() && (opponentData->gameState.gameComplete || !gameMaster.IsPlacingCards());
}

void MultiplayerController::DeclareTimeoutWin() {
  if (!playerData->gameState.timeoutWin) SetGameState("timeoutWin");
}

bool MultiplayerController::NeedsOpponentsMove() const {
  const GameState state = gameMaster.gameState;
  if (state == GameState::PLAYING_CARDS) return !gameMaster.opponentTurnComplete;
  return IsOneOf(state, GameState::DRAWING_CARDS, GameState::GAME_START);
}

// An opponent who never came, or whose time is up and who doesn't move, would hold the player for ever.
void MultiplayerController::WatchProgress() {
  constexpr double longestStandstill = 10;
  if (std::exchange(phase, gameMaster.gameState) != gameMaster.gameState) standstill = 0;
  const RoomPlayer* opponent = Opponent();
  const bool hasTime =
      phase == GameState::PLAYING_CARDS && gameMaster.opponentReadyToStartTurn && gameMaster.turnTimer > 0;
  const bool standsStill =
      InRoom() && !(opponent && opponent->isInactive) && NeedsOpponentsMove() && !hasTime;
  standstill = standsStill ? standstill + clock.delta : 0;
  if (standstill > longestStandstill) OppQuit("No Progress");
}

void MultiplayerController::WaitForOpponent() {
  const RoomPlayer* opponent = Opponent();
  const bool isInactive = opponent && opponent->isInactive;
  if (isInactive && opponentReconnectTimer > config.waitingForOpponentTimeout) OppQuit("Cumulative Timeout");
  if (!InRoom()) return ShowWaiting("RECONNECTING...");
  const std::string_view text = WaitingText();
  if (text.empty() || gameMaster.gameOver) {
    waitingTime = 0;
    return ShowWaiting("");
  }
  if (isInactive) opponentReconnectTimer += clock.delta;
  waitingTime += clock.delta;
  if (waitingTime >= 1) ShowWaiting(isInactive ? "OPPONENT RECONNECTING..." : text);
}

std::string_view MultiplayerController::WaitingText() {
  switch (gameMaster.gameState) {
    case GameState::PLAYING_CARDS:
      return gameMaster.takenTurn && !gameMaster.opponentTurnComplete ? "WAITING FOR OPPONENT" : "";
    case GameState::DRAWING_CARDS:
      return gameMaster.playerIsReady ? "OPPONENT DRAWING CARDS" : "";
    case GameState::GAME_START:
      if (!gameMaster.gameSetup || gameMaster.multiplayerGameStarted) return "";
      return gameMaster.StartMultiplayerGame() ? "" : "OPPONENT LOADING GAME";
    default:
      return "";
  }
}

void MultiplayerController::ShowWaiting(std::string_view text) {
  if (shownWait == text) return;
  shownWait = text;
  gameMaster.view->ShowWaiting(text);
}

// --- The player's own connection ---

void MultiplayerController::OnDisconnected(DisconnectCause cause) {
  LogInfo("Disconnected from the match's room: {}", NameOf(cause));
  if (setup) diagnostics.ServiceError(NameOf(cause), true);
  if (cause != DisconnectCause::DisconnectByClientLogic) HandleDisconnect(cause);
}

// The room keeps a place for 15 seconds, and notices late that a line is dead. Where nothing answers, a
// single attempt takes ten.
void MultiplayerController::HandleDisconnect(DisconnectCause cause) {
  constexpr double longestAbsence = 30;
  if (gameMaster.gameOver) return;
  opponentLastHeartbeat = 0;
  if (!absentSince) absentSince = clock.time;
  if (clock.time - *absentSince < longestAbsence) {
    if (cause == DisconnectCause::AuthenticationTicketExpired) return CheckGameStatus(true);
    reconnectTime = clock.time + 1;
    return;
  }
  diagnostics.Disconnect(true, fmt::format("Final Disconnect {}", NameOf(cause)));
  diagnostics.ServiceError(NameOf(cause), false);
  gameMaster.GameOver(false, WinCondition::TIMEOUT);
}

void MultiplayerController::Reconnect() {
  if (InRoom() || gameMaster.gameOver) return;
  if (!rooms.ReconnectAndRejoin()) HandleDisconnect(DisconnectCause::None);
}

void MultiplayerController::Pause(bool paused) {
  if (!setup || gameMaster.gameOver) return;
  if (paused) {
    reconnectTime.reset();
    rooms.Disconnect();
  } else {
    Reconnect();
  }
}

void MultiplayerController::OnJoinedRoom() {
  absentSince.reset();
  if (!gameMaster.gameSetup) return gameMaster.SetUpMultiplayerGame();
  SetupPlayers();
  ResendProperties();
  if (!gameMaster.gameOver) CheckOpponentTurnDataForTurn(gameMaster.roundNumber, gameMaster.turnNumber);
}

void MultiplayerController::OnJoinRoomFailed(int code, const std::string& message) {
  LogInfo("Room Rejoin failed - {} {}", code, message);
  CheckGameStatus(code == static_cast<int>(RoomFailure::NoSuchRoom));
}

void MultiplayerController::CheckGameStatus(bool roomClosed) {
  if (std::exchange(disconnectFlowTriggered, true)) return;
  gameMaster.Services().CheckBattleStatus(
      gameMaster.gameID, [alive = Ref(this), roomClosed](const BattleStatusResponse* answer) {
        if (alive && !alive->gameMaster.gameOver) alive->TakeGameStatus(answer, roomClosed);
      });
}

void MultiplayerController::TakeGameStatus(const BattleStatusResponse* answer, bool roomClosed) {
  const std::string status = answer ? answer->status : "";
  if (status == "COMPLETED") {
    diagnostics.Disconnect(true, "Game Status Complete");
    return gameMaster.GameOver(answer->WonBy(gameMaster.Services().CustomerId()), WinCondition::TIMEOUT);
  }
  if (status == "VOID") {
    diagnostics.Disconnect(true, "Room Closed");
    return gameMaster.GameOver(false, WinCondition::ROOM_CLOSED);
  }
  if (roomClosed) return gameMaster.DeclareGameVoid("gameRoomClosed");
  diagnostics.Disconnect(true, "Game Status Incomplete");
  gameMaster.GameOver(false, WinCondition::TIMEOUT);
}
