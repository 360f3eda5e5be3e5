#include "cards/filters/AbilityCriteria.h"

namespace {

template <class T>
struct Option {
  int number;
  T meaning;
};

using Effect = AbilityEffectEnum;
constexpr Option<Effect> effects[] = {{2, Effect::POWER},      {3, Effect::ENERGY}, {3, Effect::ENERGY_DRAIN},
                                      {4, Effect::LOCK},       {5, Effect::BURN},   {6, Effect::POWER_TURN},
                                      {7, Effect::ENERGY_TURN}};

constexpr Option<AbilityTrigger> triggers[] = {{0, AbilityTrigger::START_OF_TURN},
                                               {1, AbilityTrigger::ON_DRAW},
                                               {2, AbilityTrigger::ON_PLAY},
                                               {3, AbilityTrigger::ON_RECYCLE}};

using Target = AbilityTargetType;
constexpr Option<Target> targets[] = {{0, Target::PLAYER},
                                      {1, Target::PLAYER_HAND},
                                      {1, Target::PLAYER_ALL_CARDS},
                                      {1, Target::RANDOM_PLAYER_CARD_IN_HAND},
                                      {1, Target::PLAYER_DECK},
                                      {1, Target::PLAYER_PLAYED},
                                      {1, Target::PLAYER_IN_PLAY},
                                      {1, Target::THIS_CARD},
                                      {1, Target::ADJACENT_CARDS},
                                      {2, Target::OPPONENT},
                                      {3, Target::OPPONENT_HAND},
                                      {3, Target::OPPONENT_ALL_CARDS},
                                      {3, Target::RANDOM_OPPONENT_CARD_IN_HAND},
                                      {3, Target::OPPONENT_DECK},
                                      {3, Target::OPPONENT_PLAYED},
                                      {3, Target::OPPONENT_IN_PLAY},
                                      {3, Target::OPPOSITE_CARD},
                                      {4, Target::BOTH},
                                      {5, Target::BOTH_HANDS},
                                      {5, Target::RANDOM_CARD_IN_EITHER_HAND},
                                      {5, Target::BOTH_PLAYED},
                                      {5, Target::BOTH_IN_PLAY},
                                      {5, Target::BOTH_ALL_CARDS},
                                      {5, Target::BOTH_DECKS}};

constexpr int oneTurn = 0, severalTurns = 1;
constexpr Option<AbilityDuration> durations[] = {{2, AbilityDuration::UNTIL_ROUND_END},
                                                 {3, AbilityDuration::UNTIL_GAME_END},
                                                 {4, AbilityDuration::UNTIL_RESPONSIBLE_RECYCLED},
                                                 {5, AbilityDuration::UNTIL_AFFECTED_RECYCLED}};

bool Chosen(const FilterCriteria& criterion, int option) {
  return std::ranges::find(criterion.values, option) != criterion.values.end();
}

template <class Options, class T>
bool AsksFor(const FilterCriteria& criterion, const Options& options, T meaning) {
  return std::ranges::any_of(options, [&](const auto& option) {
    return option.meaning == meaning && Chosen(criterion, option.number);
  });
}

bool LastsAsAsked(const Ability& ability, const FilterCriteria& criterion) {
  if (AsksFor(criterion, durations, ability.abilityDuration)) return true;
  const int turns = ability.abilityDurationTurns - ability.BeginsAtTurnEnd();  // as its text says
  if (Chosen(criterion, oneTurn)) return turns == 1;
  return Chosen(criterion, severalTurns) && turns > 1;
}

bool Meets(const Ability& ability, const FilterCriteria& criterion) {
  switch (criterion.criteriaEnum) {
    case Criteria::ABILITY_TRIGGER:
      return AsksFor(criterion, triggers, ability.abilityTrigger);
    case Criteria::ABILITY_TARGET:
      return AsksFor(criterion, targets, ability.abilityTarget.targetType);
    case Criteria::ABILITY_DURATION:
      return LastsAsAsked(ability, criterion);
    default:
      return AsksFor(criterion, effects, ability.abilityEffect);
  }
}

}  // namespace

bool HasAbilityFor(const RWCardModel& card, const FilterCriteria& criterion) {
  return std::ranges::any_of(card.abilities,
                             [&](const Ability& ability) { return Meets(ability, criterion); });
}
