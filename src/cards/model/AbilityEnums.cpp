/*
 * Turns enum values into their names by using the number as an index into a table, so each table
 * must keep the numeric order of its enum. A number past the table's end gives an empty text, and
 * so does a negative one, which becomes huge as size_t.
 */
#include "cards/model/AbilityEnums.h"

std::string_view NameOf(CardRarityTier tier) {
  constexpr std::array names = {"COMMON",      "RARE",   "EPIC",  "LEGENDARY", "FUSION",
                                "ULTRAFUSION", "MYTHIC", "WORLD", "FABLED"};
  const auto index = static_cast<size_t>(tier);
  return index < names.size() ? names[index] : "";
}

std::string_view NameOf(AbilityEffectEnum effect) {
  constexpr std::array names = {"POWER", "ENERGY", "POWER_TURN",   "ENERGY_TURN",  "ENERGY_DRAIN",
                                "LOCK",  "BURN",   "POWER_SHIELD", "ENERGY_SHIELD"};
  const auto index = static_cast<size_t>(effect);
  return index < names.size() ? names[index] : "";
}

std::string_view NameOf(AbilityTrigger trigger) {
  // These two are picked out first, because the table below covers just the numbers 0 to 4.
  if (trigger == AbilityTrigger::NONE) return "NONE";
  if (trigger == AbilityTrigger::ON_PLAY_MOVED_SLOT) return "ON_PLAY_MOVED_SLOT";
  constexpr std::array names = {"ON_PLAY", "ON_RECYCLE", "ON_DRAW", "START_OF_GAME", "START_OF_TURN"};
  const auto index = static_cast<size_t>(trigger);
  return index < names.size() ? names[index] : "";
}
