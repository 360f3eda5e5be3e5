// How likely an ability's conditions will be met later, if its card is held back now: fixed guesses, exact
// tests where the outcome is known already, and the present state for everything else.
#include "battle/engine/bot/PotentialPlay.h"
#include "battle/engine/rules/AbilityConditions.h"
#include "battle/engine/rules/MatchState.h"

namespace {

using Type = AbilityConditionType;
using Target = AbilityCondition::ConditionTargetType;

float ChanceOfCardOpposite(const AbilityCondition& condition) {
  if (condition.target.empty()) return 0.6f;
  switch (condition.targetType) {
    case Target::CARD_MODEL:
      return 0.00024f;
    case Target::ALBUM:
      return 0.085714296f;
    case Target::COLLECTION:
      return 0.004f;
    case Target::TAG:
      return 0.003f;
    case Target::RARITY:
      return 0.1f;
    case Target::ABILITY_TYPE:
      return 0.12f;
    case Target::ABILITY_TRIGGER:
      return 0.15f;
    default:
      return 0;
  }
}

float ChanceOfOpponentCards(int count, std::array<float, 4> chances) {
  return count >= 0 && count < static_cast<int>(chances.size()) ? chances[count] : 0;
}

float RoundTurnLaterThisRound(const AbilityCondition& condition, int turn, int numberOfTurns) {
  using enum ConditionOperator;
  const int value = condition.value;
  switch (condition.conditionOperator) {
    case EQUALS:
      return std::max(value - 1, 0) > turn;
    case GREATER_THAN:
      return numberOfTurns > value;
    case LESS_THAN:
      return turn + 1 < value;
    case GREATER_THAN_OR_EQUAL_TO:
      return numberOfTurns >= value;
    case LESS_THAN_OR_EQUAL_TO:
      return turn + 1 <= value;
  }
  return 0;
}

float GameTurnLaterThisRound(const AbilityCondition& condition, int turn, int round) {
  using enum ConditionOperator;
  const int value = condition.value;
  switch (condition.conditionOperator) {
    case EQUALS:
      return std::max(value - 1, 0) > turn;
    case GREATER_THAN:
      return 3 * round + 2 < value;
    case LESS_THAN:
      return turn + 3 * round + 1 < value - 1;
    case GREATER_THAN_OR_EQUAL_TO:
      return 3 * round + 2 <= value;
    case LESS_THAN_OR_EQUAL_TO:
      return turn + 3 * round + 1 <= value - 1;
  }
  return 0.5f;
}

float GameTurnAfterThisRound(const AbilityCondition& condition, int gameTurn) {
  using enum ConditionOperator;
  switch (condition.conditionOperator) {
    case EQUALS:
    case LESS_THAN_OR_EQUAL_TO:
      return gameTurn <= condition.value;
    case LESS_THAN:
      return gameTurn < condition.value;
    case GREATER_THAN:
    case GREATER_THAN_OR_EQUAL_TO:
      return 1;
  }
  return 0;
}

float RoundAfterThisRound(const AbilityCondition& condition, int nextRound) {
  using enum ConditionOperator;
  switch (condition.conditionOperator) {
    case EQUALS:
    case GREATER_THAN:
    case GREATER_THAN_OR_EQUAL_TO:
      return nextRound >= condition.value;
    case LESS_THAN:
      return nextRound < condition.value;
    case LESS_THAN_OR_EQUAL_TO:
      return nextRound <= condition.value;
  }
  return 0;
}

}  // namespace

float PotentialPlay::LikelihoodLaterThisRound(const GameCard& card, const Ability& ability) const {
  float likelihood = 1;
  for (const AbilityCondition& condition : ability.abilityConditions)
    likelihood *= GetLikelihoodOfAbilityTriggeringLaterThisRound(card, condition, match->turnNumber + 1,
                                                                 match->roundNumber);
  return likelihood;
}

float PotentialPlay::LikelihoodAfterThisRound(const GameCard& card, const Ability& ability) const {
  float likelihood = 1;
  for (const AbilityCondition& condition : ability.abilityConditions)
    likelihood *= GetLikelihoodOfAbilityTriggeringAfterThisRound(card, condition, match->roundNumber);
  return likelihood;
}

float PotentialPlay::PresentValue(const GameCard& card, const AbilityCondition& condition) const {
  const GameCards opponentCards = side->Opponent().CardsInPlay();
  return AbilityConditions(*side).CheckCondition(condition, card, side->CardsInPlay(), &opponentCards);
}

int PotentialPlay::MatchingNeighbours(const GameCard& card, const AbilityCondition& condition) const {
  GameCards neighbours = cardsToPlay;
  std::erase_if(neighbours, [&](const GameCard* near) {
    return std::abs(static_cast<int>(near->inPlaySlot) - static_cast<int>(card.inPlaySlot)) != 1;
  });
  return AbilityConditions::GetConditionCountsFromGameCards(condition, neighbours);
}

bool PotentialPlay::HasArenaAhead(const GameCard& card, int round) const {
  const auto& arenas = match->roundLozenges;
  for (size_t next = round + 1; next < arenas.size(); next++)
    if (!arenas[next].BoostFor(*card.cardModel).first.empty()) return true;
  return false;
}

float PotentialPlay::GetLikelihoodOfAbilityTriggeringLaterThisRound(const GameCard& card,
                                                                    const AbilityCondition& condition,
                                                                    int turn, int round) const {
  const AbilityConditions conditions(*side);
  const auto played = [&](bool mine) { return conditions.GetCardCountsFromTurnHistory(condition, mine); };
  const auto compare = [&](int count) -> float { return condition.Compare(count, condition.value); };
  switch (condition.type) {
    case Type::NO_CONDITION:
    case Type::PLAYED_IN_SLOT:
      return 1;
    case Type::ROUND_SCORE_DIFFERENCE:
    case Type::TURN_SCORE_DIFFERENCE:
      return condition.conditionOperator == ConditionOperator::EQUALS ? 0.01f : 0.5f;
    case Type::CURRENT_ROUND_TURN:
      return RoundTurnLaterThisRound(condition, turn, match->numberOfTurns);
    case Type::MY_CARDS_PLAYED_BEFORE:
      return compare(played(true));
    case Type::PLAYED_NEXT_TO:
      return compare(MatchingNeighbours(card, condition) + played(false));
    case Type::PLAYED_OPPOSITE:
      return ChanceOfCardOpposite(condition);
    case Type::WINNING_BY:
    case Type::LOSING_BY:
      return 0.25f;
    case Type::ON_LAST_ROUND_TURN:
      return match->numberOfTurns > turn + 1;
    case Type::NUMBER_OF_CARDS_PLAYED_THIS_TURN:
      return 0.9f;
    case Type::NUMBER_OF_OPPONENT_CARDS_PLAYED_THIS_TURN:
      return ChanceOfOpponentCards(condition.value, {0.05f, 0.15f, 0.4f, 0.4f});
    case Type::OPPONENT_CARDS_PLAYED_BEFORE:
      return compare(played(false));
    case Type::EITHER_PLAYER_CARDS_PLAYED_BEFORE:
      return compare(played(true) + played(false));
    case Type::CURRENT_GAME_TURN:
      return GameTurnLaterThisRound(condition, turn, round);
    case Type::SCORE_THIS_TURN:
    case Type::OPP_SCORE_THIS_TURN:
    case Type::COMBINED_SCORE_THIS_TURN:
    case Type::SCORE_THIS_ROUND:
    case Type::OPP_SCORE_THIS_ROUND:
    case Type::COMBINED_SCORE_THIS_ROUND:
      return 0.5f;
    default:
      return PresentValue(card, condition);
  }
}

float PotentialPlay::GetLikelihoodOfAbilityTriggeringAfterThisRound(const GameCard& card,
                                                                    const AbilityCondition& condition,
                                                                    int round) const {
  const AbilityConditions conditions(*side);
  const auto played = [&](bool mine) { return conditions.GetCardCountsFromTurnHistory(condition, mine); };
  const int value = condition.value;
  switch (condition.type) {
    case Type::NO_CONDITION:
    case Type::PLAYED_IN_SLOT:
    case Type::ON_LAST_ROUND_TURN:
    case Type::NUMBER_OF_CARDS_PLAYED_THIS_TURN:
      return 1;
    case Type::ROUND_SCORE_DIFFERENCE:
    case Type::TURN_SCORE_DIFFERENCE:
      return 0.5f;
    case Type::COMBO:
      return 0.9f;
    case Type::CURRENT_ROUND_TURN:
      return match->numberOfTurns >= value;
    case Type::ARENA_BOOST:
      return HasArenaAhead(card, round);
    case Type::CURRENT_ROUND:
      return RoundAfterThisRound(condition, round + 1);
    case Type::ROUNDS_WON:
      return side->roundsWon < value ? 0.5f : 1;
    case Type::ROUNDS_LOST:
      return side->Opponent().roundsWon < value ? 0.5f : 1;
    case Type::MY_CARDS_PLAYED_BEFORE:
      return played(true) >= value;
    case Type::PLAYED_NEXT_TO:
      return 0.2f;
    case Type::PLAYED_OPPOSITE:
      return ChanceOfCardOpposite(condition);
    case Type::WINNING_BY:
    case Type::LOSING_BY:
      return 0.25f;
    case Type::NUMBER_OF_OPPONENT_CARDS_PLAYED_THIS_TURN:
      return ChanceOfOpponentCards(value, {0.05f, 0.3f, 0.8f, 1.0f});
    case Type::OPPONENT_CARDS_PLAYED_BEFORE:
      return played(false) >= value;
    case Type::EITHER_PLAYER_CARDS_PLAYED_BEFORE:
      return played(true) + played(false) >= value;
    case Type::CURRENT_GAME_TURN:
      return GameTurnAfterThisRound(condition, round + match->numberOfTurns + 1);
    case Type::SCORE_THIS_TURN:
    case Type::OPP_SCORE_THIS_TURN:
    case Type::COMBINED_SCORE_THIS_TURN:
    case Type::WINNING_BY_ROUNDS:
    case Type::SCORE_THIS_ROUND:
    case Type::OPP_SCORE_THIS_ROUND:
    case Type::COMBINED_SCORE_THIS_ROUND:
      return 0.4f;
    case Type::COMBOS_PLAYED:
      return PresentValue(card, condition) == 1 ? 1 : 0.4f;
    default:
      return PresentValue(card, condition);
  }
}
