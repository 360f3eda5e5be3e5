#pragma once
#include "battle/engine/records/GameStaticData.h"
#include "battle/engine/rules/MatchState.h"

// Writes down what the player does in a match that quests and achievements can count.
class GameDataTracker {
 public:
  // Set by the scoring before it reports a turn or a round.
  int turnScore = 0;
  bool turnWon = false;
  bool roundWon = false;
  bool suddenDeathTurnEnd = false;
  int64_t turnStartTime = 0;  // milliseconds
  int64_t turnEndTime = 0;

  GameDataTracker(const MatchState& match, GameStaticData::GameType gameType)
      : match(match), gameType(gameType) {}

  void UpdateCardPlayedForQuests(const GameCard& card);
  void TurnPlayed();
  void RoundPlayed(const std::string& boostedAlbum);
  void GamePlayed(bool won, bool usingCustomRules, const std::vector<std::string>& deck);
  void ComboPlayed(const std::string& comboName);
  void TauntSent(const std::string& type);  // "EMOTE" or "QUIP"; only the first counts

  // The match's task events: {"action", "actionData"} each.
  Json TaskEvents() const;

 private:
  const MatchState& match;
  const GameStaticData::GameType gameType;
  Json playCardActions = Json::array();
  Json playTurnActions = Json::array();
  Json playRoundActions = Json::array();
  Json playGameActions = Json::array();
  Json playCombosActions = Json::array();
  Json playTauntsActions = Json::array();
  Json currentTurnCards = Json::array();
  Json currentRoundCards = Json::array();
  int turnsSkipped = 0;  // in the round
  int totalTurnsSkipped = 0;
};
