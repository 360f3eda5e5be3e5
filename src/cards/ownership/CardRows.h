#pragma once
#include <variant>

#include "cards/ownership/CardManager.h"

// What the rows of a card list show: a collection's header, or up to three cards.
using CardRow = std::variant<Shared<RWCollection>, CardList>;

// Puts the cards of a card list screen in order and lays them out in rows.
struct CardRows {
  // The screen's choices. The fusion tab and the rest of the screen don't share their first order.
  CardManager::SortCondition condition = CardManager::SortCondition::ID;
  bool ascending = true;
  bool fusionTab = false;
  bool searching = false;
  std::string language = "en";

  // `cards` ends up in the order shown. Sorted by id the list has headers, and shows only cards of the
  // collections given; what a search found keeps its order.
  std::vector<CardRow> Build(CardList& cards, const CollectionList& collections, const CardSummaries& owned);
};
