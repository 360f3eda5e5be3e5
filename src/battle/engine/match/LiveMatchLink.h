#pragma once
#include "battle/engine/records/PlayerData.h"
#include "engine/core/Routine.h"

// What the match driver asks of the link to a live opponent. A match against the bot has none.
class LiveMatchLink {
 public:
  virtual ~LiveMatchLink() = default;

  virtual bool InRoom() const = 0;
  // Whether the operator, who judges by it, has all that was said; also when there is no way to it any more.
  virtual bool IsHeard() const = 0;
  virtual void HandleServerTimeout() = 0;  // the battle began outside its room
  // Finds the opponent. The room keeps a player who drops out, and itself, for the configured `gameTTL`.
  virtual void SetupPlayers() = 0;
  virtual void MultiplayerUpdate() = 0;  // every frame of the running match

  virtual void SendTaunt(const std::string& key) = 0;
  virtual void SetPlayerReady() = 0;
  virtual void SetRoundOrder(const std::vector<OrderedMap<std::string, int64_t>>& rounds) = 0;
  virtual void SetCardsForTurn(const CardPositionCodes& cards, bool complete, int round, int turn) = 0;
  // Once a lost match has been taken up again: nothing was sent while it was replayed.
  virtual void PublishMatch() = 0;
  virtual void SetReadyToStartTurn(int round, int turn) = 0;
  virtual void WriteTurnScores(int round, int turn, const TurnScoresObject& scores) = 0;
  virtual void SetHostWonRound(bool hostWon, int round) = 0;
  virtual void SetGameComplete() = 0;
  virtual void SetGameConceded() = 0;
  virtual void SetGameAborted() = 0;

  // Applies what the opponent has sent for a turn already.
  virtual void CheckOpponentDrawDataForTurn(int round, int turn) = 0;
  virtual void CheckOpponentTurnDataForTurn(int round, int turn) = 0;
  virtual Routine CheckIfTurnInSync(int round, int turn) = 0;
  // Compares who won a round; ends the match after the final one.
  virtual Routine ValidateRound(int round, bool final, bool win) = 0;

  virtual void WriteLogDataToFirebase() = 0;
  virtual void WriteDisconnectDataToFirebase(bool me, const std::string& reason) = 0;
  virtual void WriteParsingErrorToFirebase(const std::string& player, const std::string& error) = 0;
  virtual void SwitchOff() = 0;  // the match is over
};
