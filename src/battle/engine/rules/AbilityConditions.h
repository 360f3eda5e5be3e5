#pragma once
#include "battle/engine/rules/BattleCatalogue.h"
#include "battle/engine/rules/PlayerValues.h"

// Judges conditions for one side. A result of 1 is met, 0 is not; anything between is a guess, given only
// when the caller doesn't know the opponent's cards.
class AbilityConditions {
 public:
  explicit AbilityConditions(PlayerValues& side) : side(side) {}

  // Whether an ability answers a trigger and all its conditions hold.
  float CheckConditions(const GameAgent& agent, const Ability& ability, AbilityTrigger currentTrigger,
                        const GameCards& myCardsInPlay, const GameCards* opponentCardsInPlay) const;
  float CheckCondition(const AbilityCondition& condition, const GameAgent& agent,
                       const GameCards& myCardsInPlay, const GameCards* opponentCardsInPlay) const;

  // Cards that the condition's target names; every card when it names nothing.
  static int GetConditionCountsFromGameCards(const AbilityCondition& condition, const GameCards& cards);
  // The same among the cards that a side has played before.
  int GetCardCountsFromTurnHistory(const AbilityCondition& condition, bool myCards) const;

  // Finds out for each condition on "an album or a collection" which of the two its code names.
  static void ResolveCollections(std::vector<Ability>& abilities, const BattleCatalogue& catalogue);
  static bool HasUnresolvedCollections(const std::vector<Ability>& abilities);

 private:
  static bool Matches(const AbilityCondition& condition, const GameCard& card);
  static bool Answers(const Ability& ability, AbilityTrigger currentTrigger);

  PlayerValues& side;
};
