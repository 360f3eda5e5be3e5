#pragma once
#include "cards/db/DatabaseManager.h"
#include "cards/filters/FilterCriteria.h"

// Finds the cards that a player's filters let through.
class FilterHelper {
 public:
  // The cards that meet every criterion, in the catalogue's order. Any thread may call it, with criteria of
  // its own and with what FeaturedCollections() said on the main thread.
  static CardList FilterCardsWithCriteria(const std::vector<FilterCriteria>& criteria,
                                          const std::vector<std::string>& featuredCollections);
  static CardList FilterCardsWithCriteria(const std::vector<FilterCriteria>& criteria) {
    return FilterCardsWithCriteria(criteria, FeaturedCollections());
  }
  // The codes of the collections and albums that the player's league features. Main thread.
  static std::vector<std::string> FeaturedCollections();

  static std::vector<FilterCriteria> ValuesOf(const FilterCriteriaDictionary& criteria);
  // The albums that the choice of albums offers; a CATEGORY value is a position in this list.
  static CollectionList AlbumsWithCards();
  static constexpr int featuredMarker = 9;  // in CATEGORY: only what the league features
};
