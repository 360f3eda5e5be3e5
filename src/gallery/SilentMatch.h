#pragma once
#include "battle/engine/match/DatabaseCatalogue.h"
#include "battle/engine/rules/MatchState.h"

// A match that nobody plays or sees, for cards as they are in one.
class SilentMatch {
 public:
  GameCard& CreateCard(const std::string& code) {
    return match.myPlayerValues.CreateGameCard(catalogue.GetCardModelWithCode(code));
  }
  GameAgent& Rules() { return match.myPlayerValues.rulesAgent; }

 private:
  BattleView view;
  DatabaseCatalogue catalogue;
  MatchState match{view, catalogue};
};
