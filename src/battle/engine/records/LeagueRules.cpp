#include "battle/engine/records/LeagueRules.h"

void LeagueRules::SetAbility(std::optional<Json> value) {
  ability = std::move(value);
  if (!ability) return;
  abilities.clear();
  for (const Json& object : *ability)  // the members of an object, or the elements of a list
    if (object.is_object()) abilities.emplace_back(object);
}

std::string LeagueRules::WhyUnplayable() const {
  constexpr int64_t largest = 100'000;
  const auto within = [](int64_t value, int64_t least, int64_t most) {
    return value >= least && value <= most;
  };
  if (!within(numberOfRounds, 1, 99)) return "numberOfRounds";
  if (!within(numberOfTurns, 1, 99)) return "turnsPerRound";
  if (!within(startingEnergy, 0, largest)) return "startingEnergy";
  if (!within(energyPerTurn, -largest, largest)) return "energyPerTurn";
  if (!within(energyCap, -1, largest)) return "energyCap";
  if (!within(minimumEnergy, -largest, largest)) return "minimumEnergy";
  if (!within(maxPowerPerTurn, 0, largest)) return "maxPowerPerTurn";
  if (!within(collectionBoost, -largest, largest)) return "collectionBoost";
  if (!within(turnDuration, 0, 86'400)) return "turnDuration";
  if (abilities.size() > 99) return "ability";
  for (const Ability& rule : abilities) {
    const bool isRandom = rule.abilityValueRandomMax != Ability::noRandomValue;
    if (!within(rule.abilityValue, -largest, largest)) return "ability value";
    if (isRandom && !within(rule.abilityValueRandomMin, -largest, largest)) return "ability value";
    if (isRandom && !within(rule.abilityValueRandomMax, -largest, largest)) return "ability value";
  }
  for (const FeaturedCollectionData& featured : featuredCollectionsV3)
    if (!within(featured.boost, -largest, largest)) return "featuredCollectionsV3";
  return "";
}
