#pragma once
#include <span>

#include "cards/filters/FilterCriteria.h"
#include "cards/ownership/CardManager.h"

// How a kind of criterion is called and shown. Texts are localisation keys without "LK_".
struct CriteriaLook {
  const char* label;
  const char* icon;
};
CriteriaLook LookOf(Criteria kind);
struct SortLook {
  const char* label;
  const char* chip;  // above a list in this order
};
SortLook LookOf(CardManager::SortCondition sort);

// What a kind offers to choose from; each one's place in the list is its value. Empty for kinds without
// options.
std::span<const char* const> OptionsOf(Criteria kind);
