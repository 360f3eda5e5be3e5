#pragma once
#include "battle/engine/match/MatchServices.h"
#include "battle/engine/records/LiveMatchRecord.h"
#include "engine/core/Ref.h"

// A battle of the signed-in player: counts games, reports to the backend, leaves records in the live
// database.
class PlayerMatchServices : public MatchServices, public Referable {
 public:
  // The live match in which this game was killed, if it is the player's.
  static std::optional<LiveMatchRecord> LostMatch();

  std::string CustomerId() const override;
  std::string Nickname() const override;
  GameCounts& Counts() override;
  void CountsChanged() override;
  float BotDifficulty() const override;
  int FixedBotDeckGames() const override;

  std::string ActiveGame() const override;
  void SetGameActive(const std::string& gameID) override;

  void SendTaskUpdates(const Json& events) override;
  void AbortBattle(const std::string& gameID, const Json& data, std::function<void(bool, int)> done) override;
  void CheckBattleStatus(const std::string& gameID,
                         std::function<void(const BattleStatusResponse*)> done) override;
  void AskHowItStands(const std::string& gameID,
                      std::function<void(const BattleStatusResponse*)> done) override;
  void KeepMatch(const Json& record) override;
  void WriteDiagnostics(const std::string& path, const Json& value) override;
  void CountDiagnostics(const std::string& path) override;

  bool IsGameTutorialDone() const override;
  int GamesNeededForTutorial() const override;
  void SetGameTutorialDone() override;
  void TutorialGameCompleted(bool won, int winCondition) override;
};
