#pragma once
#include "cards/ownership/CardSummaries.h"

// Another player's copies of one card.
struct CardSummaryObject {
  int c = 0;  // owned
  int l = 0;  // locked, without the protected ones
  int p = 0;  // protected
  int cmid = 0;
  int Free() const { return c - l - p; }
  template <class V>
  void Members(V&& v) {
    v("c", c);
    v("l", l);
    v("p", p);
    v("cmid", cmid);
  }
};

// Puts lists of cards in order and narrows them. All sorts are stable, and the lists given stay as they are.
// Any thread may call them, with a snapshot of what the player owns.
class CardManager {
 public:
  enum class SortCondition : int {
    ID = 0,
    NAME = 1,
    RECEIVED = 2,
    RARITY = 3,
    COST = 4,
    POWER = 5,
    CARDLEVEL = 6,
    NUMBEROWNED = 7,
    FUSION_READINESS = 8,
    SEARCHING = 9,
    LAST_MODIFIED = 10,
    UPGRADE_READINESS = 11,
  };
  enum class FilterCondition : int {
    ALL = 0,
    HAVE = 1,
    NEED = 2,
    DUPLICATE = 3,
    FUSION = 4,
    UNLOCKED = 5,
    UNLOCKED_DUPLICATE = 6,
  };
  using OtherPlayersCards = OrderedMap<int, CardSummaryObject>;

  // Names are ordered as readers of the language expect ("pt_BR").
  static CardList SortBy(const CardList& cards, SortCondition sort, const CardSummaries& owned,
                         const std::string& language = "en");
  static CardList SortByDescending(const CardList& cards, SortCondition sort, const CardSummaries& owned,
                                   const std::string& language = "en");
  static CardList SortOtherPlayerCardsBy(const CardList& cards, SortCondition sort,
                                         const OtherPlayersCards& owned, const std::string& language = "en");
  static CardList SortOtherPlayerCardByDescending(const CardList& cards, SortCondition sort,
                                                  const OtherPlayersCards& owned,
                                                  const std::string& language = "en");

  // Three-way comparisons: most copies first, newest first.
  static int SortByCount(const RWCardModel& a, const RWCardModel& b, const CardSummaries& owned);
  static int SortByDateReceived(const RWCardModel& a, const RWCardModel& b, const CardSummaries& owned);

  // By collection id, in the order of each collection's first card.
  static OrderedMap<int, CardList> SortCardModelsIntoCollections(const CardList& cards);

  // Keeps the cards that meet all conditions.
  static CardList FilterBy(const CardList& cards, const std::vector<FilterCondition>& filters,
                           const CardSummaries& owned);
};
