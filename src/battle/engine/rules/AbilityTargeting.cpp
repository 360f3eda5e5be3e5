#include "battle/engine/rules/AbilityTargeting.h"

#include "battle/engine/rules/DeterministicRandom.h"
#include "battle/engine/rules/MatchState.h"

namespace {

using Type = AbilityTargetType;

void Append(GameCards& cards, const GameCards& more) { cards.insert(cards.end(), more.begin(), more.end()); }

// A copy from the match history stands for its card.
bool HasCard(const GameCards& cards, const GameCard& card) {
  return std::ranges::find(cards, card.original, &GameCard::original) != cards.end();
}

void RemoveCard(GameCards& cards, const GameCard* card) {
  std::erase_if(cards, [&](const GameCard* other) { return card && other->original == card->original; });
}

}  // namespace

bool DoesAbilityTargetAPlayer(const Ability& ability) {
  return IsOneOf(ability.abilityTarget.targetType, Type::PLAYER, Type::OPPONENT, Type::BOTH);
}

bool AbilityTargeting::IsPreview(const Ability& ability) const {
  return ability.abilityTrigger == AbilityTrigger::ON_PLAY &&
         side.match.gameState != MatchState::GameState::RESOLVING_CARDS;
}

std::vector<BaseTargetable*> AbilityTargeting::GetAllTargetsForAbility(const GameAgent& agent,
                                                                       const Ability& ability) const {
  if (DoesAbilityTargetAPlayer(ability)) return GetTargetedPlayers(ability);
  std::vector<BaseTargetable*> targets;
  if (const GameCard* card = agent.Card()) targets = GetTargetedPlaySlots(*card, ability);

  bool isInDeck[2] = {};  // by whether the deck is the opponent's
  for (GameCard* card : TargetGameCards(agent, ability, ability.abilityTarget, false)) {
    targets.push_back(&card->original->abilityTarget);  // a card from the history stands for the card itself
    if (card->position == CardPosition::IN_DECK) isInDeck[card->IsOpponents()] = true;
  }

  const bool targetsDecks =
      IsOneOf(ability.abilityTarget.targetType, Type::PLAYER_ALL_CARDS, Type::OPPONENT_ALL_CARDS,
              Type::BOTH_ALL_CARDS, Type::PLAYER_DECK, Type::OPPONENT_DECK, Type::BOTH_DECKS);
  const bool targetsAreShown = !ability.hasUnknownTargets || !IsPreview(ability);
  if (targetsDecks && targetsAreShown && isInDeck[agent.IsOpponents()]) {
    if (isInDeck[false]) targets.push_back(&side.match.myPlayerValues.deckTarget);
    if (isInDeck[true]) targets.push_back(&side.match.opponentPlayerValues.deckTarget);
  }
  return targets;
}

std::vector<BaseTargetable*> AbilityTargeting::GetTargetedPlayers(const Ability& ability) const {
  PlayerValues& me = side;
  PlayerValues& other = side.Opponent();
  if (ability.abilityEffect == AbilityEffectEnum::ENERGY_DRAIN) return {&me.eptTarget, &other.eptTarget};
  if (!ability.IsPowerEffect() && !ability.IsEnergyEffect()) return {};
  const auto counter = ability.IsPowerEffect() ? &PlayerValues::pptTarget : &PlayerValues::eptTarget;
  switch (ability.abilityTarget.targetType) {
    case Type::PLAYER:
      return {&(me.*counter)};
    case Type::OPPONENT:
      return {&(other.*counter)};
    default:
      return {&(me.*counter), &(other.*counter)};
  }
}

std::vector<BaseTargetable*> AbilityTargeting::GetTargetedPlaySlots(const GameCard& card,
                                                                    const Ability& ability) const {
  const AbilityTarget& target = ability.abilityTarget;
  auto& mine = side.playSlotTargets;
  auto& theirs = side.Opponent().playSlotTargets;
  const int slot = static_cast<int>(card.inPlaySlot);
  if (IsOneOf(target.targetType, Type::OPPOSITE_CARD, Type::ADJACENT_CARDS)) {
    if (slot < 0 || slot >= static_cast<int>(mine.size())) return {};
    if (target.targetType == Type::OPPOSITE_CARD) return {&theirs[slot]};
    if (slot == 1) return {&mine[0], &mine[2]};
    return {&mine[1]};
  }
  const bool namesSlot = target.targetCondition == AbilityTargetCondition::CARD_SLOT &&
                         target.targetValue >= 0 && target.targetValue < static_cast<int>(mine.size());
  if (!namesSlot) return {};
  return {&(target.TargetsMyCards() ? mine : theirs)[target.targetValue]};
}

GameCards AbilityTargeting::TargetGameCards(const GameAgent& agent, const Ability& ability,
                                            const AbilityTarget& target, bool overrideSkipUnknown,
                                            std::optional<AbilityTargetType> type) const {
  const bool skipUnknown = !overrideSkipUnknown && IsPreview(ability);
  GameCards cards = GetCardsForTargetType(agent, ability, type.value_or(target.targetType), skipUnknown);
  FilterCardsByTargetDetail(cards, target, skipUnknown);
  FilterCardsByTargetCondition(cards, target, skipUnknown);
  FilterCardsByTargetRarity(cards, target.targetRarity, skipUnknown);
  if (target.excludeSelf) RemoveCard(cards, agent.Card());
  if (target.random) cards = PerformRandomSelection(cards, agent, ability, skipUnknown);
  if (target.targetCount > 0 && static_cast<int>(cards.size()) > target.targetCount)
    cards.resize(target.targetCount);
  return cards;
}

GameCards AbilityTargeting::GetCardsForTargetType(const GameAgent& agent, const Ability& ability,
                                                  AbilityTargetType type, bool skipUnknown) const {
  const PlayerValues& me = side;
  const PlayerValues& other = side.Opponent();
  const auto both = [&](auto cardsOf) {
    GameCards cards = cardsOf(me);
    Append(cards, cardsOf(other));
    return cards;
  };
  // Cards in play come back to the hand, so to speak, unless they are just leaving. The player's own count at
  // the places that they had there: "two cards of your hand" stay the same two whatever is placed next.
  const auto hand = [&](const PlayerValues& player) {
    if (ability.abilityTrigger == AbilityTrigger::ON_RECYCLE) return player.CardsInHand();
    GameCards cards = player.CardsNotInDeck();
    if (&player == &me)
      std::ranges::stable_sort(cards, {}, [&](const GameCard* card) {
        return std::pair(card == agent.Card(), card->positionIndex);  // the card itself comes last
      });
    return cards;
  };
  const auto all = [](const PlayerValues& player) { return player.AllCards(); };
  const auto deck = [](const PlayerValues& player) { return player.CardsInDeck(); };
  const auto inPlay = [&](const PlayerValues& player) {
    return skipUnknown ? GameCards() : player.CardsInPlay();
  };
  GameCard* card = agent.Card();
  const auto atDistance = [&](const PlayerValues& player, int distance) {
    if (!card) return GameCards();
    GameCards cards = inPlay(player);
    std::erase_if(cards, [&](const GameCard* near) {
      return std::abs(static_cast<int>(near->inPlaySlot) - static_cast<int>(card->inPlaySlot)) != distance;
    });
    return cards;
  };

  switch (type) {
    case Type::THIS_CARD:
      return card ? GameCards{card} : GameCards();
    case Type::PLAYER_HAND:
      return hand(me);
    case Type::OPPONENT_HAND:
      return hand(other);
    case Type::BOTH_HANDS:
      return both(hand);
    case Type::PLAYER_ALL_CARDS:
      return all(me);
    case Type::OPPONENT_ALL_CARDS:
      return all(other);
    case Type::BOTH_ALL_CARDS:
      return both(all);
    case Type::ADJACENT_CARDS:
      return atDistance(me, 1);
    case Type::OPPOSITE_CARD:
      return atDistance(other, 0);
    case Type::PLAYER_PLAYED:
      return CardsPlayedBefore(true, false);
    case Type::OPPONENT_PLAYED:
      return CardsPlayedBefore(false, true);
    case Type::BOTH_PLAYED:
      return CardsPlayedBefore(true, true);
    case Type::PLAYER_DECK:
      return deck(me);
    case Type::OPPONENT_DECK:
      return deck(other);
    case Type::BOTH_DECKS:
      return both(deck);
    case Type::PLAYER_IN_PLAY:
      return inPlay(me);
    case Type::OPPONENT_IN_PLAY:
      return inPlay(other);
    case Type::BOTH_IN_PLAY:
      return both(inPlay);
    default:
      return {};
  }
}

// Turn by turn, this side's cards first.
GameCards AbilityTargeting::CardsPlayedBefore(bool mine, bool theirs) const {
  GameCards cards;
  const auto add = [&](const GameEvent::Snapshots& snapshots) {
    for (const auto& card : snapshots) cards.push_back(card.get());
  };
  for (const GameEvent& event : side.match.gameHistory) {
    if (mine) add(event.SnapshotsOf(side.IsOpponents()));
    if (theirs) add(event.SnapshotsOf(!side.IsOpponents()));
  }
  return cards;
}

int AbilityTargeting::GetAbilityValueCount(const GameAgent& agent, const Ability& ability) const {
  if (ability.abilityEffect == AbilityEffectEnum::LOCK || !ability.modifierTarget) return 1;
  const AbilityTarget& modifier = *ability.modifierTarget;
  int count = static_cast<int>(TargetGameCards(agent, ability, modifier, false).size());
  if (modifier.targetThreshold > 0) count /= modifier.targetThreshold;
  if (modifier.targetCount > 0) count = std::min(count, modifier.targetCount);
  return count;
}

int AbilityTargeting::GetAbilityValue(const GameAgent& agent, const Ability& ability, int valueCount,
                                      int targetIndex) const {
  if (ability.abilityEffect == AbilityEffectEnum::LOCK) return 1;
  if (ability.abilityValueRandomMax == Ability::noRandomValue) return valueCount * ability.abilityValue;
  const int seed = agent.GetRandomSeed(ability, ability.abilityValueRandomSame == 1 ? 0 : targetIndex);
  const auto [low, high] = std::minmax({ability.abilityValueRandomMin, ability.abilityValueRandomMax + 1});
  return valueCount * DeterministicRandom(seed).Next(low, high);
}

// Both devices list the candidates in the same order and draw from the same seed. The random abilities of one
// card spread over different cards, unless one asks for those that the others took.
GameCards AbilityTargeting::PerformRandomSelection(const GameCards& cards, const GameAgent& agent,
                                                   const Ability& ability, bool skipUnknown) const {
  if (skipUnknown && ability.randomReveal == 0) return {};
  const auto isCard = [](const GameAgent::AbilityTargetState& state) {
    return state.target->GetGameCard() != nullptr;
  };
  const GameAgent::AbilityResolveState* made = agent.GetTargetsForAbility(ability);
  if (made && std::ranges::any_of(made->targets, isCard)) return {};

  GameCards candidates = cards;
  std::ranges::stable_sort(candidates, {}, [](const GameCard* card) {
    return std::pair<int, std::string_view>(card->cardModel->id, card->side.customerID);
  });
  GameCards fresh = candidates;
  GameCards chosen;
  const size_t count = std::max(ability.abilityTarget.targetCount, 0);
  if (count == 0) return {};

  for (const GameAgent::AbilityResolveState& sibling : agent.abilityResolveStates) {
    if (sibling.ability == &ability || !sibling.ability->abilityTarget.random) continue;
    for (const GameAgent::AbilityTargetState& taken : sibling.targets) {
      GameCard* card = taken.target->GetGameCard();
      if (!card || !HasCard(candidates, *card)) continue;
      if (ability.randomTargetSame == 1) {
        chosen.push_back(card);
        RemoveCard(candidates, card);
      }
      RemoveCard(fresh, card);
      if (chosen.size() == count) return chosen;
    }
  }

  DeterministicRandom random(agent.GetRandomSeed(ability, 0));
  for (size_t missing = count - chosen.size(); missing > 0 && !candidates.empty(); missing--) {
    const GameCards& from = fresh.empty() ? candidates : fresh;
    GameCard* card = from[random.Next(static_cast<int>(from.size()))];
    chosen.push_back(card);
    RemoveCard(candidates, card);
    RemoveCard(fresh, card);
  }
  return chosen;
}
