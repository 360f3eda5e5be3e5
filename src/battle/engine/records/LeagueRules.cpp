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
  constexpr int most = 9;  // as many as can be chosen; the operator plays whole matches again
  const auto within = [](int64_t value, int64_t least, int64_t most) {
    return value >= least && value <= most;
  };
  if (!within(numberOfRounds, 1, most)) return "numberOfRounds";
  if (!within(numberOfTurns, 1, most)) return "turnsPerRound";
  const std::pair<const char*, int64_t> amounts[] = {{"startingEnergy", startingEnergy},
                                                     {"energyPerTurn", energyPerTurn},
                                                     {"minimumEnergy", minimumEnergy},
                                                     {"collectionBoost", collectionBoost},
                                                     {"turnDuration", turnDuration}};
  for (const auto& [name, amount] : amounts)
    if (!within(amount, -largest, largest)) return name;
  if (energyPerTurn < 1 && minimumEnergy < dearestCard) return "energyPerTurn";
  if (energyCap > 0 && energyCap < dearestCard) return "energyCap";
  if (turnDuration > 0 && turnDuration < shortestTurn) return "turnDuration";
  if (abilities.size() > most) return "ability";
  for (const Ability& rule : abilities) {
    for (const int value : {rule.abilityValue, rule.abilityValueRandomMin, rule.abilityValueRandomMax})
      if (!within(value, -largest, largest)) return "ability value";
    if (rule.abilityDurationTurns < 0) return "ability duration";
    for (const AbilityCondition& condition : rule.abilityConditions)
      if (!within(condition.value, -largest, largest)) return "ability condition";
  }
  for (const FeaturedCollectionData& featured : featuredCollectionsV3)
    if (!within(featured.boost, -largest, largest)) return "featuredCollectionsV3";
  return "";
}
