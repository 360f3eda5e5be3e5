#pragma once
#include <optional>

#include "cards/filters/FilterCriteria.h"
#include "cards/ownership/CardManager.h"

// A screen whose list the player filters and sorts. The filter panel and the chips change these choices in
// place and then ask for the list anew.
class FilteredList {
 public:
  using SortCondition = CardManager::SortCondition;
  virtual ~FilteredList() = default;

  FilterCriteriaDictionary filterCriteraDictionary;
  SortCondition currentSortingCondition = SortCondition::ID;
  bool ascending = false;
  // While the list shows another player's cards.
  std::optional<CardManager::OtherPlayersCards> otherUserCards;

  bool forCrafting = false;  // offers only what crafting takes
  // The panel offers nothing that would leave this list as it is.
  virtual bool CanFilterBy(Criteria kind) const { return !IsPermanent(kind); }
  virtual bool CanSortBy(SortCondition sort) const;

  virtual void FiltersChanged() = 0;

  bool FiltersEnabled() const;    // by the player, not only by the screen
  int GetCountOfFilters() const;  // without those of the screen
  bool IsPermanent(Criteria kind) const;
  bool HasAnythingToClear() const;
  void ClearFilters();  // all that the player chose, the order too
  void RemovePermanentCriteria();

  // The cards that a criterion such as FAVOURITES, OWNED or NO_DUPLICATES speaks of, as of now.
  std::vector<int> CardIdsFor(Criteria kind) const;
  // Those cards may be others by now: the player has been elsewhere. True when any criterion changed.
  bool UpdateCardIds();
};
