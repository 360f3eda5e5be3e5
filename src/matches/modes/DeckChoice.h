#pragma once
#include "battle/engine/records/GameStaticData.h"

// The way from a kind of match to its decks; from there the player goes on to the search for an opponent.
class DeckChoice {
 public:
  static void Open(GameStaticData::GameType gameType, const LeagueRules& rules);
  // Whoever has no deck yet gets a first one, made of the cards there are: a new player can't build decks.
  static void GiveFirstDeck();
};
