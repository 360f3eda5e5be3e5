#pragma once
#include "cards/filters/FilterCriteria.h"
#include "engine/data/Json.h"
#include "services/LiveDatabase.h"

// Filters that the player has kept under a name.
struct RWFilteredCollection {
  std::string key;  // the node's own; empty for new ones
  std::string name;
  std::vector<FilterCriteria> collectionCriteria;

  // The signed-in player's, in the live database.
  static DataReference Node();
  static std::vector<RWFilteredCollection> FromNode(const Json& node);
  Json ToNode() const;
};
