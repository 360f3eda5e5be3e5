#include "battle/engine/rules/AbilityConditions.h"

#include "battle/engine/rules/AbilityTargeting.h"
#include "battle/engine/rules/MatchState.h"

namespace {

using Type = AbilityConditionType;
using Target = AbilityCondition::ConditionTargetType;

// Likelihoods of what the opponent's cards decide.
constexpr float deckGuess = 0.1f;
constexpr float playGuess = 0.01f;

template <class Enum, Enum last>
bool IsName(std::string_view text) {
  for (int value = 0; value <= static_cast<int>(last); value++)
    if (NameOf(static_cast<Enum>(value)) == text) return !text.empty();
  return false;
}

// Conditions come from the catalogue and from other devices: one that names nothing known is never met.
bool IsUnderstood(const AbilityCondition& condition) {
  switch (condition.targetType) {
    case Target::UNDEFINED_COLLECTION:
      return false;  // would be an album or a collection by now
    case Target::RARITY:
      return IsName<CardRarityTier, CardRarityTier::FABLED>(condition.target);
    case Target::ABILITY_TYPE:
      return IsName<AbilityEffectEnum, AbilityEffectEnum::ENERGY_SHIELD>(condition.target);
    case Target::ABILITY_TRIGGER:
      return IsName<AbilityTrigger, AbilityTrigger::START_OF_TURN>(condition.target);
    default:
      return true;
  }
}

int SlotDistance(const GameCard& a, const GameCard& b) {
  return std::abs(static_cast<int>(a.inPlaySlot) - static_cast<int>(b.inPlaySlot));
}

}  // namespace

bool AbilityConditions::Answers(const Ability& ability, AbilityTrigger currentTrigger) {
  if (currentTrigger == AbilityTrigger::ON_PLAY_MOVED_SLOT &&
      ability.abilityTrigger == AbilityTrigger::ON_PLAY)
    return ability.IsPositionDependent();
  if (currentTrigger == AbilityTrigger::ON_DRAW)
    return IsOneOf(ability.abilityTrigger, AbilityTrigger::ON_DRAW, AbilityTrigger::START_OF_TURN);
  return ability.abilityTrigger == currentTrigger;
}

float AbilityConditions::CheckConditions(const GameAgent& agent, const Ability& ability,
                                         AbilityTrigger currentTrigger, const GameCards& myCardsInPlay,
                                         const GameCards* opponentCardsInPlay) const {
  if (!Answers(ability, currentTrigger)) return 0;
  if (ability.ConditionsAreUnknown() && AbilityTargeting(side).IsPreview(ability)) return 0;
  float result = 1;
  for (const AbilityCondition& condition : ability.abilityConditions)
    result *= CheckCondition(condition, agent, myCardsInPlay, opponentCardsInPlay);
  return result;
}

float AbilityConditions::CheckCondition(const AbilityCondition& condition, const GameAgent& agent,
                                        const GameCards& myCardsInPlay,
                                        const GameCards* opponentCardsInPlay) const {
  const MatchState& match = side.match;
  const PlayerValues& other = side.Opponent();
  const GameCard* card = agent.Card();
  const int value = condition.value;
  const auto compare = [&](int measured, int limit) -> float { return condition.Compare(measured, limit); };
  const auto measure = [&](int measured) { return compare(measured, value); };
  const auto count = [&](const GameCards& cards) {
    return GetConditionCountsFromGameCards(condition, cards);
  };

  if (!IsUnderstood(condition)) return 0;
  if (condition.IsConditionPositionDependent() && !card) return 0;

  switch (condition.type) {
    case Type::NO_CONDITION:
      return 1;
    case Type::ROUND_SCORE_DIFFERENCE:
      return measure(side.roundScore - other.roundScore);
    case Type::TURN_SCORE_DIFFERENCE:
      return measure(side.turnScore - other.turnScore);
    case Type::CURRENT_ROUND_TURN:
      return compare(match.turnNumber, std::max(value - 1, 0));
    case Type::ARENA_BOOST:
      return measure(agent.environmentBonus);
    case Type::UNIQUE_ALBUMS_IN_DECK:
      return measure(side.DeckAlbumCount());
    case Type::NUM_CARDS_IN_MY_DECK:
      return measure(count(side.AllCards()));
    case Type::NUM_CARDS_IN_OPPONENT_DECK:
      return opponentCardsInPlay ? measure(count(other.AllCards())) : deckGuess;
    case Type::NUM_CARDS_IN_EITHER_DECK: {
      const int mine = count(side.AllCards());
      const bool isEnough =
          condition.conditionOperator == ConditionOperator::GREATER_THAN_OR_EQUAL_TO && mine >= value;
      if (isEnough) return 1;
      return opponentCardsInPlay ? measure(mine + count(other.AllCards())) : deckGuess;
    }
    case Type::CURRENT_ROUND:
      return measure(match.roundNumber + 1);
    case Type::ROUNDS_WON:
      return measure(side.roundsWon);
    case Type::ROUNDS_LOST:
      return measure(other.roundsWon);
    case Type::MY_CARDS_PLAYED_BEFORE:
      return measure(GetCardCountsFromTurnHistory(condition, true));
    case Type::PLAYED_IN_SLOT:
      return measure(static_cast<int>(card->inPlaySlot));
    case Type::PLAYED_NEXT_TO: {
      GameCards neighbours = myCardsInPlay;
      std::erase_if(neighbours, [&](const GameCard* near) { return SlotDistance(*near, *card) != 1; });
      return measure(count(neighbours));
    }
    case Type::PLAYED_OPPOSITE: {
      if (!opponentCardsInPlay) return playGuess;
      GameCards opposite = *opponentCardsInPlay;
      std::erase_if(opposite, [&](const GameCard* near) { return SlotDistance(*near, *card) != 0; });
      return measure(count(opposite));
    }
    case Type::ON_LAST_ROUND_TURN:
      return compare(match.turnNumber, match.numberOfTurns - 1);
    case Type::NUMBER_OF_CARDS_PLAYED_THIS_TURN:
      return measure(count(myCardsInPlay));
    case Type::NUMBER_OF_OPPONENT_CARDS_PLAYED_THIS_TURN:
      return opponentCardsInPlay ? measure(count(*opponentCardsInPlay)) : playGuess;
    case Type::OPPONENT_CARDS_PLAYED_BEFORE:
      return measure(GetCardCountsFromTurnHistory(condition, false));
    case Type::EITHER_PLAYER_CARDS_PLAYED_BEFORE:
      return measure(GetCardCountsFromTurnHistory(condition, true) +
                     GetCardCountsFromTurnHistory(condition, false));
    case Type::CURRENT_GAME_TURN:
      return compare(match.absoluteTurnNumber, value - 1);
    case Type::UNIQUE_COLLECTIONS_IN_DECK:
      return measure(side.DeckCollectionCount());
    case Type::UNIQUE_COLLECTIONS_IN_OPP_DECK:
      return measure(other.DeckCollectionCount());
    case Type::SCORE_THIS_TURN:
      return measure(side.turnScore);
    case Type::OPP_SCORE_THIS_TURN:
      return measure(other.turnScore);
    case Type::COMBINED_SCORE_THIS_TURN:
      return measure(side.turnScore + other.turnScore);
    case Type::WINNING_BY_ROUNDS:
      return measure(side.roundsWon - other.roundsWon);
    case Type::COMBOS_PLAYED:
      return measure(side.comboCountStartOfTurn);
    case Type::SCORE_THIS_ROUND:
      return measure(side.roundScore);
    case Type::OPP_SCORE_THIS_ROUND:
      return measure(other.roundScore);
    case Type::COMBINED_SCORE_THIS_ROUND:
      return measure(side.roundScore + other.roundScore);
    case Type::MIN_CARDS_FROM_EVERY_ALBUM:
      return measure(side.DeckCardCountFromEveryAlbum());
    case Type::TURNS_WON:
      return measure(side.turnsWon);
    case Type::TURNS_LOST:
      return measure(other.turnsWon);
    default:
      return measure(0);
  }
}

bool AbilityConditions::Matches(const AbilityCondition& condition, const GameCard& card) {
  const RWCardModel& model = *card.cardModel;
  const std::string& target = condition.target;
  const auto anyAbility = [&](auto name) { return std::ranges::any_of(model.abilities, name); };
  switch (condition.targetType) {
    case Target::CARD_MODEL:
      return model.code == target;
    case Target::ALBUM:
      return model.albumKey == target;
    case Target::COLLECTION:
      return model.collectionKey == target;
    case Target::TAG:
      return std::ranges::find(model.tags, target) != model.tags.end();
    case Target::RARITY:
      return NameOf(model.rarityTier()) == target;
    case Target::ABILITY_TYPE:
      return anyAbility([&](const Ability& a) { return NameOf(a.abilityEffect) == target; });
    case Target::ABILITY_TRIGGER:
      return anyAbility([&](const Ability& a) { return NameOf(a.abilityTrigger) == target; });
    default:
      return true;
  }
}

int AbilityConditions::GetConditionCountsFromGameCards(const AbilityCondition& condition,
                                                       const GameCards& cards) {
  return static_cast<int>(
      std::ranges::count_if(cards, [&](const GameCard* card) { return Matches(condition, *card); }));
}

int AbilityConditions::GetCardCountsFromTurnHistory(const AbilityCondition& condition, bool myCards) const {
  const bool opponents = side.IsOpponents() == myCards;
  int count = 0;
  for (const GameEvent& event : side.match.gameHistory)
    for (const auto& card : event.SnapshotsOf(opponents)) count += Matches(condition, *card);
  return count;
}

bool AbilityConditions::HasUnresolvedCollections(const std::vector<Ability>& abilities) {
  return std::ranges::any_of(abilities, [](const Ability& ability) {
    return std::ranges::find(ability.abilityConditions, Target::UNDEFINED_COLLECTION,
                             &AbilityCondition::targetType) != ability.abilityConditions.end();
  });
}

void AbilityConditions::ResolveCollections(std::vector<Ability>& abilities,
                                           const BattleCatalogue& catalogue) {
  for (Ability& ability : abilities) {
    for (AbilityCondition& condition : ability.abilityConditions) {
      if (condition.targetType != Target::UNDEFINED_COLLECTION) continue;
      const std::string album = catalogue.AlbumOf(condition.target);
      if (!album.empty())
        condition.targetType = album == condition.target ? Target::ALBUM : Target::COLLECTION;
    }
  }
}
