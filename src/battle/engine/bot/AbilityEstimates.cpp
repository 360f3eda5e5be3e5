// What one ability of a card is worth: rules of thumb over its description and the cards that it would find
// now.
#include "battle/engine/bot/PotentialPlay.h"
#include "battle/engine/rules/AbilityTargeting.h"
#include "battle/engine/rules/MatchState.h"

namespace {

using Type = AbilityTargetType;

bool TouchesOpponentCards(Type type) {
  return IsOneOf(type, Type::OPPONENT_HAND, Type::BOTH_HANDS, Type::OPPONENT_ALL_CARDS, Type::OPPOSITE_CARD,
                 Type::OPPONENT_PLAYED, Type::BOTH_PLAYED, Type::BOTH_ALL_CARDS, Type::OPPONENT_DECK,
                 Type::BOTH_DECKS, Type::OPPONENT_IN_PLAY, Type::BOTH_IN_PLAY);
}

ValueSet UpdateCardValuesForAbility(const Ability& ability, float value, float thisRound, float afterRound) {
  using enum AbilityEffectEnum;
  constexpr float lockedCard = -30;
  switch (ability.abilityEffect) {
    case POWER:
    case POWER_TURN:
      return {.roundPower = value * thisRound, .futurePower = value * afterRound};
    case ENERGY:
    case ENERGY_TURN:
      return {.roundEnergy = value * thisRound, .futureEnergy = value * afterRound};
    case ENERGY_DRAIN:
      return {.roundEnergy = 2 * value * thisRound, .futureEnergy = 2 * value * afterRound};
    case LOCK:
      return {.roundPower = lockedCard * thisRound, .futurePower = lockedCard * afterRound};
    case BURN:
      return {.roundPower = -2 * value * thisRound, .futurePower = -2 * value * afterRound};
    default:
      return {};
  }
}

ValueSet UpdatePlayerValuesForAbility(const Ability& ability, float value, float thisRound,
                                      float afterRound) {
  if (!ability.IsPowerEffect() && !ability.IsEnergyEffect()) return {};
  switch (ability.abilityTarget.targetType) {
    case Type::PLAYER:
      return UpdateCardValuesForAbility(ability, value, thisRound, afterRound);
    case Type::OPPONENT:
      return UpdateCardValuesForAbility(ability, -value, thisRound, afterRound);
    default:
      return {};
  }
}

}  // namespace

ValueSet PotentialPlay::Estimate(const GameCard& card, const Ability& ability, float value, int turn,
                                 int round, bool now) const {
  if (DoesAbilityTargetAPlayer(ability))
    return CalculatePlayerTargetValuesForAbility(ability, value, turn, round);
  return CalculateCardTargetValuesForAbility(card, ability, value, turn, round, now);
}

float PotentialPlay::CalculateAbilityValueForCurrentTurn(const GameCard& card, const Ability& ability) const {
  const bool isRandom = ability.abilityValueRandomMax != Ability::noRandomValue;
  const int value =
      isRandom ? (ability.abilityValueRandomMin + ability.abilityValueRandomMax) / 2 : ability.abilityValue;
  if (!ability.modifierTarget) return static_cast<float>(value);

  const AbilityTarget& modifier = *ability.modifierTarget;
  float count = CountModifierCards(card, ability);
  if (modifier.targetThreshold >= 1) count /= static_cast<float>(modifier.targetThreshold);
  if (modifier.targetCount >= 1) count = std::min(count, static_cast<float>(modifier.targetCount));
  return count * static_cast<float>(value);
}

float PotentialPlay::CountModifierCards(const GameCard& card, const Ability& ability) const {
  const AbilityTarget& modifier = *ability.modifierTarget;
  const Type type = ability.abilityTarget.targetType;
  if (type == Type::PLAYER_IN_PLAY) return 0;
  if (IsOneOf(type, Type::THIS_CARD, Type::PLAYER_HAND, Type::PLAYER_ALL_CARDS, Type::OPPONENT_ALL_CARDS,
              Type::ADJACENT_CARDS, Type::PLAYER_PLAYED, Type::OPPONENT_PLAYED, Type::BOTH_PLAYED,
              Type::BOTH_ALL_CARDS, Type::PLAYER_DECK, Type::OPPONENT_DECK, Type::BOTH_DECKS))
    return Selected(card, ability, modifier, modifier.targetType);

  // The opponent's cards are guessed by their number.
  float mine = 0, theirs = 0;
  switch (modifier.targetType) {
    case Type::BOTH_IN_PLAY:
      mine = Selected(card, ability, modifier, Type::PLAYER_IN_PLAY);
      break;
    case Type::BOTH_HANDS:
      mine = Selected(card, ability, modifier, Type::PLAYER_HAND);
      theirs = standardHandSize;
      break;
    case Type::OPPONENT_HAND:
      theirs = standardHandSize;
      break;
    case Type::OPPONENT_IN_PLAY:
      theirs = 3;
      break;
    case Type::OPPOSITE_CARD:
    case Type::OPPONENT:
    case Type::BOTH:
      theirs = 1;
      break;
    default:
      break;
  }
  return theirs == 0 ? mine : mine + theirs * ChanceOfOpponentCardBeingATarget(card, ability, modifier);
}

PotentialPlay::Duration PotentialPlay::CalculateMaxNumberOfTurns(const Ability& ability, int turn,
                                                                 int round) const {
  const int turnsPerRound = match->numberOfTurns;
  const auto inRound = static_cast<float>(std::max(turnsPerRound - turn, 0));
  const float left = inRound + static_cast<float>((match->numberOfRounds - round - 1) * turnsPerRound);
  const auto untilRecycled = [&] {
    float cards;  // that are played, on average, before the affected one
    switch (ability.abilityTarget.targetType) {
      case Type::PLAYER_HAND:
      case Type::OPPONENT_HAND:
      case Type::BOTH_HANDS:
        cards = standardHandSize;
        break;
      case Type::PLAYER_ALL_CARDS:
      case Type::OPPONENT_ALL_CARDS:
      case Type::BOTH_ALL_CARDS:
        cards = standardDeckSize;
        break;
      case Type::PLAYER_PLAYED:
      case Type::OPPONENT_PLAYED:
      case Type::BOTH_PLAYED:
        cards = std::min(standardDeckSize, static_cast<float>(3 * (turn + turnsPerRound * (round + 1))));
        break;
      case Type::PLAYER_DECK:
      case Type::OPPONENT_DECK:
      case Type::BOTH_DECKS:
        cards = standardDeckSize - standardHandSize;
        break;
      default:
        return std::min(1.0f, left);
    }
    if (ability.abilityTrigger == AbilityTrigger::ON_RECYCLE) cards -= avgCardsPlayedPerTurn;
    return std::min(cards / avgCardsPlayedPerTurn, left);
  };

  float turns = 0;
  switch (ability.abilityDuration) {
    case AbilityDuration::UNTIL_AFFECTED_RECYCLED:
      turns = untilRecycled();
      break;
    case AbilityDuration::UNTIL_ROUND_END:
      turns = inRound > 0 ? inRound : static_cast<float>(turnsPerRound);
      break;
    case AbilityDuration::UNTIL_GAME_END:
      turns = left;
      break;
    case AbilityDuration::NUMBER_OF_TURNS:
      turns = static_cast<float>(ability.abilityDurationTurns);
      break;
    case AbilityDuration::UNTIL_RESPONSIBLE_RECYCLED:
      turns = 1;
      break;
    default:
      break;
  }
  const float turnsInRound = std::min(inRound, turns);
  return {turnsInRound, turns - turnsInRound};
}

ValueSet PotentialPlay::CalculatePlayerTargetValuesForAbility(const Ability& ability, float value, int turn,
                                                              int round) const {
  const Duration duration = CalculateMaxNumberOfTurns(ability, turn + 1, round);
  return UpdatePlayerValuesForAbility(ability, value, duration.turnsInRound, duration.turnsAfterRound);
}

ValueSet PotentialPlay::CalculateCardTargetValuesForAbility(const GameCard& card, const Ability& ability,
                                                            float value, int turn, int round,
                                                            bool thisTurn) const {
  const Type type = ability.abilityTarget.targetType;
  const bool isRecycle = ability.abilityTrigger == AbilityTrigger::ON_RECYCLE;
  const bool isPower = ability.abilityEffect == AbilityEffectEnum::POWER;
  if (isRecycle || !isPower) turn++;  // too late for this turn
  const Duration duration = turn < match->numberOfTurns ? CalculateMaxNumberOfTurns(ability, turn, round)
                                                        : CalculateMaxNumberOfTurns(ability, 0, round + 1);
  float inRound = duration.turnsInRound;
  float after = duration.turnsAfterRound;

  Chances chances;
  if (ability.abilityTarget.TargetsMyCards())
    chances.mine = ChanceOfMyCardBeingATarget(card, ability, ability.abilityTarget);
  if (TouchesOpponentCards(type))
    chances.theirs = ChanceOfOpponentCardBeingATarget(card, ability, ability.abilityTarget);
  const float onAverageTurn = (chances.mine - chances.theirs) * avgCardsPlayedPerTurn;

  float thisRound = 0, afterRound = 0;
  if (thisTurn) {
    const GameCards myTargets = MyTargets(card, ability);
    if (!isRecycle && isPower) {
      thisRound = EstimateCardTargetsPlayedThisTurn(card, ability, myTargets, chances);
      inRound--;
    }
    if (duration.Total() > 0) {
      const float nextTurn = EstimateTargetsPlayedNextTurn(ability, myTargets, chances);
      if (inRound > 0) {
        thisRound += nextTurn;
        inRound--;
      } else if (after > 0) {
        afterRound = nextTurn;
        after--;
      }
    }
    if (duration.Total() <= 1) return UpdateCardValuesForAbility(ability, value, thisRound, afterRound);
  }
  thisRound += onAverageTurn * std::max(inRound, 0.0f);
  afterRound += onAverageTurn * std::max(after, 0.0f);
  return UpdateCardValuesForAbility(ability, value, thisRound, afterRound);
}
