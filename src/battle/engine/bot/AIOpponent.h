#pragma once
#include "battle/engine/bot/HandAnalyzer.h"

class GameMaster;

// Plays the opponent's side of a match against the bot.
class AIOpponent {
 public:
  // A card and its play slot.
  using Plays = std::vector<std::pair<GameCard*, int>>;

  std::vector<std::string> deckCodes;  // codes, or ids in decimal
  std::map<int, std::string>
      cardsToPlayForTurn;  // scripted plays: by turn + 3 * round, indices into deckCodes
  bool shuffle = true;     // without scripted plays, which know the order
  float lowerBound = 1;    // how well it plays, 0 to 1
  float upperBound = 1;
  HandAnalyzer handAnalyzer;

  explicit AIOpponent(GameMaster& gameMaster);

  void InitialiseOpponent(const std::vector<std::string>& deck);
  // What to play this turn, in the order of playing.
  Plays CardModelsToPlayForTurn();

 private:
  void SetDifficulty();
  Plays ScriptedPlays(std::string_view indices);

  GameMaster& gameMaster;
  PlayerValues& side;
};
