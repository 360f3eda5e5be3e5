#pragma once
#include "battle/engine/live/LiveDiagnostics.h"
#include "battle/engine/match/LiveMatchLink.h"
#include "battle/engine/records/GameStaticData.h"
#include "battle/engine/rules/MatchState.h"
#include "engine/core/Clock.h"
#include "services/MatchRooms.h"

class GameMaster;

// The link to a live opponent. Each device publishes its side of the match as its player's properties in the
// room, and reads the other side from the other player's. Create it after the match and before SetupGame:
//
//   MultiplayerController link(match, *Services::Current().rooms, clock);
//   match.multiplayerController = &link;
//
// What the other device sends is outside input: taken as far as an honest one could have sent it.
class MultiplayerController : public LiveMatchLink, public Referable {
 public:
  MultiplayerController(GameMaster& gameMaster, MatchRooms& rooms, const Clock& clock);

  // The app goes to the background, or comes back.
  void Pause(bool paused);

  // --- What the match asks ---
  bool InRoom() const override { return rooms.Room(); }
  bool IsHeard() const override;
  void HandleServerTimeout() override { HandleDisconnect(DisconnectCause::ServerTimeout); }
  void SetupPlayers() override;
  void MultiplayerUpdate() override;

  void SendTaunt(const std::string& key) override;
  void SetPlayerReady() override;
  void SetRoundOrder(const std::vector<OrderedMap<std::string, int64_t>>& rounds) override;
  void SetCardsForTurn(const CardPositionCodes& cards, bool complete, int round, int turn) override;
  void PublishMatch() override;
  void SetReadyToStartTurn(int round, int turn) override;
  void WriteTurnScores(int round, int turn, const TurnScoresObject& scores) override;
  void SetHostWonRound(bool hostWon, int round) override;
  void SetGameComplete() override;
  void SetGameConceded() override;
  void SetGameAborted() override;

  void CheckOpponentDrawDataForTurn(int round, int turn) override;
  void CheckOpponentTurnDataForTurn(int round, int turn) override;
  Routine CheckIfTurnInSync(int round, int turn) override;
  Routine ValidateRound(int round, bool final, bool win) override;

  void WriteLogDataToFirebase() override;
  void WriteDisconnectDataToFirebase(bool me, const std::string& reason) override;
  void WriteParsingErrorToFirebase(const std::string& player, const std::string& error) override;
  void SwitchOff() override;

 private:
  // --- Writing ---
  void SetCustomProperties(const Json& table, bool resend);
  void SetGameState(const char* flag);
  void SendNewestTurn(bool withPrevious);
  void ResendProperties();
  void KeepMatch();
  void SendHeartbeat() { SetCustomProperties({{"heartbeat", true}}, false); }

  // --- Reading ---
  void OnPlayerPropertiesUpdate(const RoomPlayer& player, const Json& changed, bool replay);
  Json AcceptableProperties(const Json& changed) const;
  void CheckGameState();
  bool CheckRoundDataForDiscrepancy(int round) const;

  // --- The connection: MultiplayerConnection.cpp ---
  void OnJoinedRoom();
  void OnJoinRoomFailed(int code, const std::string& message);
  void OnPlayerEnteredRoom(const RoomPlayer&) { SetupPlayers(); }
  void OnDisconnected(DisconnectCause cause);
  void HandleDisconnect(DisconnectCause cause);
  void Reconnect();
  void CheckGameStatus(bool roomClosed);
  void TakeGameStatus(const BattleStatusResponse* answer, bool roomClosed);

  void WatchOpponent();
  void WaitForOpponent();
  void WatchProgress();
  std::string_view WaitingText();
  void ShowWaiting(std::string_view text);
  bool NeedsOpponentsMove() const;
  bool GoesOnAlone() const;
  const RoomPlayer* Opponent() const;
  void DeclareTimeoutWin();
  void OppQuit(const std::string& reason);
  void AskWhoIsAway(const std::string& reason);

  GameMaster& gameMaster;
  MatchRooms& rooms;
  const Clock& clock;
  const MultiplayerConfig config;
  const std::shared_ptr<GameConfig> gameConfig;
  const std::shared_ptr<PlayerData> playerData;
  const std::shared_ptr<PlayerData> opponentData;
  LiveDiagnostics diagnostics;

  bool setup = false;  // the opponent is known
  int opponentNumber = 0;
  OrderedMap<std::string, Json> turnProperties;  // the player's own entries of the whole match
  OrderedMap<std::string, Json> roundProperties;
  std::vector<Json> propertiesToResend;

  // In seconds.
  double heartbeatTime = 0;
  double opponentLastHeartbeat = 0;   // silence of an opponent who is there
  double opponentReconnectTimer = 0;  // spent waiting for one who has dropped out, in the whole match
  double waitingTime = 0;
  double unheard = 0;     // real ones since its words last had all arrived, on a line that holds
  double standstill = 0;  // of this phase, with an opponent who is there and doesn't move
  double nextQuestion = 0;
  MatchState::GameState phase{};

  std::optional<double> absentSince, reconnectTime;
  bool disconnectFlowTriggered = false;
  std::string shownWait;
};
