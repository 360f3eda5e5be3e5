#pragma once
#include "battle/engine/rules/PlayerValues.h"

class GameDataTracker;

// Finds the combo among the cards that a side has in play, once a turn.
class ComboController {
 public:
  struct Combo {
    const ComboTrigger* trigger = nullptr;
    std::string name;
  };

  static Combo FindCombo(PlayerValues& side, const GameCards& playedCards);
  // Counts and records a combo, and lets the view show it. Counting can't depend on what a player chose to
  // see: both devices need the same count.
  static Routine CheckForCombos(PlayerValues& side, GameDataTracker& tracker);
};
