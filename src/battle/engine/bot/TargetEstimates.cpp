// How many cards an ability will touch: those it would find now, and shares of the decks for what is hidden
// or still to come.
#include "battle/engine/bot/PotentialPlay.h"
#include "battle/engine/rules/AbilityTargeting.h"

namespace {

using Type = AbilityTargetType;

float Count(const GameCards& cards, CardPosition position) {
  return static_cast<float>(std::ranges::count(cards, position, &GameCard::position));
}

float Capped(const Ability& ability, float count) {
  const int most = ability.abilityTarget.targetCount;
  return most >= 1 ? std::min(count, static_cast<float>(most)) : count;
}

// The same place, but only this side's cards there.
std::optional<Type> OwnPart(Type type) {
  switch (type) {
    case Type::THIS_CARD:
    case Type::PLAYER_HAND:
    case Type::PLAYER_ALL_CARDS:
    case Type::ADJACENT_CARDS:
    case Type::PLAYER_PLAYED:
    case Type::PLAYER_DECK:
    case Type::PLAYER_IN_PLAY:
      return type;
    case Type::BOTH_HANDS:
      return Type::PLAYER_HAND;
    case Type::BOTH_PLAYED:
      return Type::PLAYER_PLAYED;
    case Type::BOTH_ALL_CARDS:
      return Type::PLAYER_ALL_CARDS;
    case Type::BOTH_DECKS:
      return Type::PLAYER_DECK;
    case Type::BOTH_IN_PLAY:
      return Type::PLAYER_IN_PLAY;
    default:
      return std::nullopt;
  }
}

}  // namespace

GameCards PotentialPlay::MyTargets(const GameCard& card, const Ability& ability) const {
  const auto type = OwnPart(ability.abilityTarget.targetType);
  if (!type) return {};
  return AbilityTargeting(*side).TargetGameCards(card, ability, ability.abilityTarget, true, *type);
}

float PotentialPlay::Selected(const GameCard& card, const Ability& ability, const AbilityTarget& target,
                              AbilityTargetType type) const {
  return static_cast<float>(
      AbilityTargeting(*side).TargetGameCards(card, ability, target, true, type).size());
}

float PotentialPlay::ChanceOfMyCardBeingATarget(const GameCard& card, const Ability& ability,
                                                const AbilityTarget& target) const {
  return Selected(card, ability, target, Type::PLAYER_ALL_CARDS) / standardDeckSize;
}

float PotentialPlay::ChanceOfOpponentCardBeingATarget(const GameCard& card, const Ability& ability,
                                                      const AbilityTarget& target) const {
  return Selected(card, ability, target, Type::OPPONENT_ALL_CARDS) / standardDeckSize;
}

float PotentialPlay::EstimateCardTargetsPlayedThisTurn(const GameCard& card, const Ability& ability,
                                                       const GameCards& myTargets, Chances chances) const {
  const Type type = ability.abilityTarget.targetType;
  float mine = 0, theirs = 0;
  if (IsOneOf(type, Type::PLAYER_HAND, Type::BOTH_HANDS, Type::PLAYER_ALL_CARDS, Type::PLAYER_PLAYED,
              Type::BOTH_ALL_CARDS, Type::PLAYER_IN_PLAY, Type::BOTH_IN_PLAY)) {
    mine = Count(myTargets, CardPosition::IN_PLAY);
  } else if (type == Type::THIS_CARD) {
    mine = std::ranges::find(myTargets, &card) != myTargets.end();
  } else if (type == Type::ADJACENT_CARDS) {
    mine = static_cast<float>(std::ranges::count_if(myTargets, [&](const GameCard* near) {
      const int slot = static_cast<int>(near->inPlaySlot);
      return slot >= 0 && std::abs(slot - static_cast<int>(card.inPlaySlot)) == 1;
    }));
  }
  if (IsOneOf(type, Type::OPPONENT_HAND, Type::BOTH_HANDS, Type::OPPONENT_ALL_CARDS, Type::OPPONENT_PLAYED,
              Type::OPPONENT_IN_PLAY, Type::BOTH_IN_PLAY))
    theirs = avgCardsPlayedPerTurn;
  if (type == Type::OPPOSITE_CARD) theirs = 1;
  return Capped(ability, std::min(mine, 3.0f)) - Capped(ability, theirs) * chances.theirs;
}

float PotentialPlay::EstimateTargetsPlayedNextTurn(const Ability& ability, const GameCards& myTargets,
                                                   Chances chances) const {
  const Type type = ability.abilityTarget.targetType;
  const float drawn = static_cast<float>(cardsToPlay.size()) * chances.mine;
  float mine = 0, theirs = 0;
  if (IsOneOf(type, Type::PLAYER_ALL_CARDS, Type::PLAYER_PLAYED, Type::BOTH_PLAYED, Type::BOTH_ALL_CARDS))
    mine = drawn + Count(myTargets, CardPosition::IN_HAND);
  if (IsOneOf(type, Type::PLAYER_HAND, Type::BOTH_HANDS)) mine = Count(myTargets, CardPosition::IN_HAND);
  if (IsOneOf(type, Type::PLAYER_DECK, Type::BOTH_DECKS)) mine = drawn;
  if (IsOneOf(type, Type::OPPONENT_HAND, Type::BOTH_HANDS)) theirs = standardHandSize - avgCardsPlayedPerTurn;
  if (IsOneOf(type, Type::OPPONENT_ALL_CARDS, Type::OPPONENT_PLAYED)) theirs = standardHandSize;
  if (type == Type::OPPONENT_DECK) theirs = avgCardsPlayedPerTurn;
  return avgCardsPlayedPerTurn / standardHandSize *
         (Capped(ability, mine) - Capped(ability, theirs) * chances.theirs);
}
