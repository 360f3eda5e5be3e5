#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/OrderedMap.h"

// What a list can be narrowed by. Saved filters keep the names and numbers.
enum class Criteria : int {
  NONE = 0,
  FAVOURITES = 1,
  CATEGORY = 2,  // albums
  COLLECTION = 3,
  DUPLICATES = 4,
  RARITY = 5,
  CARDTYPE = 6,
  POWER = 7,
  ENERGY = 8,
  ABILITY = 9,
  CMID = 10,
  CMID_NOT = 11,
  UNOWNED = 12,
  OWNED = 13,
  PROTECTED = 14,
  UNPROTECTED = 15,
  NO_DUPLICATES = 16,
  NO_FAVOURITES = 17,
  ALBUM_AND_COLLECTIONS = 18,
  CARDTYPECRAFTING = 19,
  ABILITY_TRIGGER = 20,
  ABILITY_TARGET = 21,
  ABILITY_DURATION = 22,
  COMPLETED = 23,
  UNCOMPLETED = 24,
  IN_PROGRESS = 25,
  NO_PROGRESS = 26,
  CARD_RANK = 27,
};
std::string_view NameOf(Criteria kind);
std::optional<Criteria> CriteriaNamed(std::string_view name);

// One choice of a filter, as the player or a screen made it.
struct FilterCriteria {
  Criteria criteriaEnum = Criteria::NONE;
  std::vector<int> values;  // card ids, rarities, numbers of options, both ends of a range
  bool permanent = false;   // imposed by the screen: no chip shows it and nobody clears it

  // Card ids that a screen put there: never shown, counted, cleared or saved.
  bool IsOfScreen() const { return criteriaEnum == Criteria::CMID || criteriaEnum == Criteria::CMID_NOT; }
  bool operator==(const FilterCriteria&) const = default;
};

// By the kind's name, so that there is one of each kind. A plain value: a worker gets a copy of its own.
using FilterCriteriaDictionary = OrderedMap<std::string, FilterCriteria>;
