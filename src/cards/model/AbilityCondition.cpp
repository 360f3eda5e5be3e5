#include "cards/model/AbilityCondition.h"

namespace {

using Type = AbilityConditionType;
using Target = AbilityCondition::ConditionTargetType;
using enum ConditionOperator;

// How a condition type is stored, by the type as sent.
struct Normalisation {
  Target unprefixedTarget;  // what a target text without a prefix names
  int missingValue;
  ConditionOperator defaultOperator;
  Type storedAs;
};

constexpr Normalisation normalisations[] = {
    {Target::NONE, 0, EQUALS, Type::NO_CONDITION},
    {Target::NONE, 0, GREATER_THAN, Type::ROUND_SCORE_DIFFERENCE},
    {Target::NONE, 0, EQUALS, Type::ROUND_SCORE_DIFFERENCE},                              // DRAWING_ROUND
    {Target::NONE, 0, LESS_THAN, Type::ROUND_SCORE_DIFFERENCE},                           // LOSING_ROUND
    {Target::NONE, 0, GREATER_THAN_OR_EQUAL_TO, Type::NUMBER_OF_CARDS_PLAYED_THIS_TURN},  // COMBO
    {Target::NONE, 0, GREATER_THAN, Type::TURN_SCORE_DIFFERENCE},
    {Target::NONE, 0, LESS_THAN, Type::TURN_SCORE_DIFFERENCE},  // TURN_LOSS
    {Target::NONE, 0, EQUALS, Type::CURRENT_ROUND_TURN},
    {Target::NONE, 0, GREATER_THAN, Type::ARENA_BOOST},
    {Target::NONE, 1, EQUALS, Type::UNIQUE_ALBUMS_IN_DECK},
    {Target::NONE, 0, GREATER_THAN_OR_EQUAL_TO, Type::UNIQUE_ALBUMS_IN_DECK},  // RAINBOW_DECK
    {Target::UNDEFINED_COLLECTION, 1, GREATER_THAN_OR_EQUAL_TO, Type::NUM_CARDS_IN_MY_DECK},
    {Target::UNDEFINED_COLLECTION, 0, LESS_THAN_OR_EQUAL_TO, Type::NUM_CARDS_IN_MY_DECK},  // MAX_CARDS_
    {Target::CARD_MODEL, 1, GREATER_THAN_OR_EQUAL_TO, Type::NUM_CARDS_IN_MY_DECK},         // CARD_MODEL_
    {Target::CARD_MODEL, 1, GREATER_THAN_OR_EQUAL_TO, Type::NUM_CARDS_IN_OPPONENT_DECK},
    {Target::CARD_MODEL, 1, GREATER_THAN_OR_EQUAL_TO, Type::NUM_CARDS_IN_EITHER_DECK},
    {Target::NONE, 0, LESS_THAN, Type::CURRENT_ROUND},
    {Target::NONE, 0, EQUALS, Type::CURRENT_ROUND},        // ON_ROUND_NUMBER
    {Target::NONE, 0, GREATER_THAN, Type::CURRENT_ROUND},  // AFTER_ROUND_NUMBER
    {Target::NONE, 0, GREATER_THAN_OR_EQUAL_TO, Type::ROUNDS_WON},
    {Target::NONE, 0, GREATER_THAN_OR_EQUAL_TO, Type::ROUNDS_LOST},
    {Target::ALBUM, 1, GREATER_THAN_OR_EQUAL_TO, Type::MY_CARDS_PLAYED_BEFORE},  // ALBUM_PLAYED_BEFORE
    {Target::UNDEFINED_COLLECTION, 1, GREATER_THAN_OR_EQUAL_TO, Type::MY_CARDS_PLAYED_BEFORE},
    {Target::CARD_MODEL, 1, GREATER_THAN_OR_EQUAL_TO, Type::MY_CARDS_PLAYED_BEFORE},
    {Target::NONE, 0, EQUALS, Type::PLAYED_IN_SLOT},
    {Target::CARD_MODEL, 1, GREATER_THAN_OR_EQUAL_TO, Type::PLAYED_NEXT_TO},
    {Target::CARD_MODEL, 1, EQUALS, Type::PLAYED_OPPOSITE},
    {Target::NONE, 0, GREATER_THAN_OR_EQUAL_TO, Type::ROUND_SCORE_DIFFERENCE},  // WINNING_BY
    {Target::NONE, 0, LESS_THAN_OR_EQUAL_TO, Type::ROUND_SCORE_DIFFERENCE},     // LOSING_BY
    {Target::UNDEFINED_COLLECTION, 1, EQUALS, Type::PLAYED_OPPOSITE},           // PLAYED_OPPOSITE_COLLECTION
    {Target::NONE, 0, LESS_THAN, Type::CURRENT_ROUND_TURN},                     // BEFORE_ROUND_TURN
    {Target::NONE, 0, GREATER_THAN, Type::CURRENT_ROUND_TURN},                  // AFTER_ROUND_TURN
    {Target::NONE, 0, GREATER_THAN_OR_EQUAL_TO, Type::ON_LAST_ROUND_TURN},
    {Target::NONE, 0, LESS_THAN_OR_EQUAL_TO, Type::ROUND_SCORE_DIFFERENCE},     // WINNING_BY_LESS_THAN
    {Target::NONE, 0, GREATER_THAN_OR_EQUAL_TO, Type::ROUND_SCORE_DIFFERENCE},  // LOSING_BY_LESS_THAN
    {Target::NONE, 0, EQUALS, Type::NUMBER_OF_CARDS_PLAYED_THIS_TURN},
    {Target::NONE, 0, EQUALS, Type::NUMBER_OF_OPPONENT_CARDS_PLAYED_THIS_TURN},
    {Target::TAG, 1, GREATER_THAN_OR_EQUAL_TO, Type::NUM_CARDS_IN_MY_DECK},            // TAG_COUNT_MINIMUM
    {Target::TAG, 0, LESS_THAN_OR_EQUAL_TO, Type::NUM_CARDS_IN_MY_DECK},               // TAG_COUNT_MAXIMUM
    {Target::TAG, 1, GREATER_THAN_OR_EQUAL_TO, Type::MY_CARDS_PLAYED_BEFORE},          // TAG_PLAYED_BEFORE
    {Target::CARD_MODEL, 0, LESS_THAN_OR_EQUAL_TO, Type::NUM_CARDS_IN_OPPONENT_DECK},  // MAX_CARDS_
    {Target::CARD_MODEL, 0, LESS_THAN_OR_EQUAL_TO, Type::NUM_CARDS_IN_EITHER_DECK},    // MAX_CARDS_
    {Target::NONE, 1, GREATER_THAN_OR_EQUAL_TO, Type::OPPONENT_CARDS_PLAYED_BEFORE},
    {Target::NONE, 1, GREATER_THAN_OR_EQUAL_TO, Type::EITHER_PLAYER_CARDS_PLAYED_BEFORE},
    {Target::NONE, 0, EQUALS, Type::CURRENT_GAME_TURN},
    {Target::NONE, 0, GREATER_THAN, Type::CURRENT_GAME_TURN},  // AFTER_GAME_TURN
};

Normalisation NormalisationOf(Type type) {
  const auto index = static_cast<size_t>(type);
  if (index < std::size(normalisations)) return normalisations[index];
  return {Target::NONE, 0, EQUALS, type};
}

Target TargetOfPrefix(std::string_view prefix) {
  constexpr std::pair<std::string_view, Target> prefixes[] = {
      {"CM", Target::CARD_MODEL},
      {"ALB", Target::ALBUM},
      {"COLL", Target::COLLECTION},
      {"TAG", Target::TAG},
      {"RAR", Target::RARITY},
      {"ABTYPE", Target::ABILITY_TYPE},
      {"ABTRIG", Target::ABILITY_TRIGGER},
  };
  for (const auto& [text, target] : prefixes)
    if (text == prefix) return target;
  return Target::NONE;
}

}  // namespace

AbilityCondition::AbilityCondition(int type, int value, std::string_view targetText, int conditionOperator) {
  const Type sent = static_cast<Type>(type);
  const Normalisation rule = NormalisationOf(sent);

  this->type = rule.storedAs;
  this->value = value == valueNotSent ? rule.missingValue : value;
  this->conditionOperator =
      conditionOperator >= 0 ? static_cast<ConditionOperator>(conditionOperator) : rule.defaultOperator;
  ReadTarget(targetText, rule.unprefixedTarget);

  if (sent == Type::COMBO) this->value = 0;
  if (sent == Type::RAINBOW_DECK) this->value = 6;
  if (IsOneOf(sent, Type::LOSING_BY, Type::LOSING_BY_LESS_THAN)) {
    if (this->value > 0) this->value = -this->value;
  }
}

void AbilityCondition::ReadTarget(std::string_view text, ConditionTargetType unprefixed) {
  const size_t prefixEnd = text.find('_');
  if (prefixEnd == text.npos) {
    target = text;
    if (!text.empty()) targetType = unprefixed;
    return;
  }
  targetType = TargetOfPrefix(text.substr(0, prefixEnd));
  const std::string_view rest = text.substr(prefixEnd + 1);
  target = rest.substr(0, rest.find('_'));
}

bool AbilityCondition::IsConditionPositionDependent() const {
  return IsOneOf(type, Type::PLAYED_IN_SLOT, Type::PLAYED_NEXT_TO, Type::PLAYED_OPPOSITE,
                 Type::PLAYED_OPPOSITE_COLLECTION);
}

bool AbilityCondition::IsUnknownUntilReveal() const {
  return IsOneOf(type, Type::NUM_CARDS_IN_OPPONENT_DECK, Type::NUM_CARDS_IN_EITHER_DECK, Type::PLAYED_NEXT_TO,
                 Type::PLAYED_OPPOSITE, Type::PLAYED_OPPOSITE_COLLECTION,
                 Type::NUMBER_OF_CARDS_PLAYED_THIS_TURN, Type::NUMBER_OF_OPPONENT_CARDS_PLAYED_THIS_TURN,
                 Type::MAX_CARDS_IN_OPPONENT_DECK);
}

bool AbilityCondition::Compare(int measured, int limit) const {
  switch (conditionOperator) {
    case EQUALS:
      return measured == limit;
    case GREATER_THAN:
      return measured > limit;
    case LESS_THAN:
      return measured < limit;
    case GREATER_THAN_OR_EQUAL_TO:
      return measured >= limit;
    case LESS_THAN_OR_EQUAL_TO:
      return measured <= limit;
  }
  return false;
}
