#pragma once
#include "battle/engine/rules/PlayerValues.h"

class GameMaster;

// A scripted tutorial game. The driver tells it where the match stands and waits while it asks for that.
class GameTutorialController {
 public:
  bool readyToStart = true;
  bool waitForTutorial = false;
  bool finalGame = false;  // the last tutorial game

  virtual ~GameTutorialController() = default;
  virtual void SetUpMatch(GameMaster&) {}  // before the match does so itself
  virtual void DrawnCards(int, int) {}     // round, turn
  virtual void RoundStarting(int) {}       // while the arena's banner stands
  virtual void StartOfTurn(int, int) {}
  virtual void CardsPlayed(int, int, const GameCards&) {}
  virtual void CardsResolving(int, int) {}
  virtual void EndCompareBeforeScore(int, int) {}
  virtual void EndOfTurn(int, int) {}
  virtual void EndRecycleCards(int, int) {}
  virtual void RoundEnded(int) {}
  virtual void GameWon() {}
  virtual void GameLost() {}
};
