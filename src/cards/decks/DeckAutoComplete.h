#pragma once
#include "cards/db/DatabaseManager.h"

// Makes a deck worth playing out of whatever cards there are.
class DeckAutoComplete {
 public:
  // The cards for the deck's free slots (its nulls), best first; fewer when there aren't enough.
  static CardList Choose(const CardList& deck, const CardList& candidates);
};
