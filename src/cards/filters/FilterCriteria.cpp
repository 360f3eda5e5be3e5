#include "cards/filters/FilterCriteria.h"

#include <algorithm>
#include <array>

namespace {

constexpr std::array<std::string_view, 28> names = {"NONE",
                                                    "FAVOURITES",
                                                    "CATEGORY",
                                                    "COLLECTION",
                                                    "DUPLICATES",
                                                    "RARITY",
                                                    "CARDTYPE",
                                                    "POWER",
                                                    "ENERGY",
                                                    "ABILITY",
                                                    "CMID",
                                                    "CMID_NOT",
                                                    "UNOWNED",
                                                    "OWNED",
                                                    "PROTECTED",
                                                    "UNPROTECTED",
                                                    "NO_DUPLICATES",
                                                    "NO_FAVOURITES",
                                                    "ALBUM_AND_COLLECTIONS",
                                                    "CARDTYPECRAFTING",
                                                    "ABILITY_TRIGGER",
                                                    "ABILITY_TARGET",
                                                    "ABILITY_DURATION",
                                                    "COMPLETED",
                                                    "UNCOMPLETED",
                                                    "IN_PROGRESS",
                                                    "NO_PROGRESS",
                                                    "CARD_RANK"};

}  // namespace

std::string_view NameOf(Criteria kind) { return names.at(static_cast<size_t>(kind)); }

std::optional<Criteria> CriteriaNamed(std::string_view name) {
  const auto found = std::ranges::find(names, name);
  if (found == names.end()) return std::nullopt;
  return static_cast<Criteria>(found - names.begin());
}
