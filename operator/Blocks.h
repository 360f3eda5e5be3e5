#pragma once
#include "operator/Store.h"

// Whether one of the two players wants to hear nothing of the other, or has left the game: then neither
// reaches the other.
inline bool IsBlockBetween(Store& store, const std::string& one, const std::string& other) {
  return store.Has(
      R"(SELECT 1 FROM block WHERE (customer = ?1 AND blocked = ?2) OR (customer = ?2 AND blocked = ?1)
         UNION ALL SELECT 1 FROM customer WHERE id IN (?1, ?2) AND hasLeft)",
      one, other);
}
