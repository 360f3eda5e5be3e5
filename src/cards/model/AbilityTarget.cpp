/*
 * Builds an ability's target from the flat keys of a JSON object and answers questions about it.
 * The constructor joins the prefix to each name, turns comma lists into criteria through
 * GenerateTargetList, and then rewrites random target types as a plain type plus a flag. The query
 * methods read the finished members and change nothing.
 */
#include "cards/model/AbilityTarget.h"

#include "cards/model/JsonDictionary.h"

namespace {
using Type = AbilityTargetType;
}

AbilityTarget::AbilityTarget(const JsonDictionary& ability, std::string_view prefix) {
  const bool isModifier = prefix == "modTarget";
  // With the prefix "modTarget", "Count" is read from "modTargetCount". A missing key gives 0.
  const auto number = [&](std::string_view name) {
    return ability.GetInt(fmt::format("{}{}", prefix, name));
  };
  const auto list = [&](std::string_view name) {
    return GenerateTargetList(ability.GetString(fmt::format("{}{}", prefix, name)));
  };

  // The empty name reads the key that is the bare prefix, "target" or "modTarget".
  targetType = static_cast<Type>(number(""));
  targetCondition = static_cast<AbilityTargetCondition>(number("Condition"));
  targetValue = number("Value");
  targetRarity.targetType = static_cast<AbilityTargetRarityType>(number("RarityType"));
  targetRarity.rarity = CardRaritySO::TierOf(number("RarityTier"));
  // This key doesn't begin with the prefix, so both spellings are written out.
  excludeSelf = ability.GetInt(isModifier ? "modExcludeSelf" : "excludeSelf") == 1;
  targetCount = number("Count");
  abilityTargetAlbums = list("Album");
  abilityTargetCollections = list("Collection");
  abilityTargetCardModels = list("Card");
  abilityTargetCardTypes = list("CardType");
  abilityTargetTags = list("Tag");
  abilityTargetAbilityTypes = list("AbilityType");
  abilityTargetAbilityTriggers = list("AbilityTrigger");
  random = number("Random") == 1;

  // "A random card in …" is a random choice among the cards there.
  constexpr std::pair<Type, Type> randomTypes[] = {
      {Type::RANDOM_CARD_IN_EITHER_HAND, Type::BOTH_HANDS},
      {Type::RANDOM_PLAYER_CARD_IN_HAND, Type::PLAYER_HAND},
      {Type::RANDOM_OPPONENT_CARD_IN_HAND, Type::OPPONENT_HAND},
  };
  // Must run before the count is checked, since it may set the flag used there:
  // RANDOM_PLAYER_CARD_IN_HAND without a count ends as PLAYER_HAND, random, count 1.
  for (const auto& [randomType, plainType] : randomTypes) {
    if (targetType != randomType) continue;
    targetType = plainType;
    random = true;
    break;
  }
  // A random choice without a number means one card; a count that was given, such as 2, stays.
  if (random && targetCount == 0) targetCount = 1;
}

// An empty text gives no criterion at all, not one with an empty list. One "!" turns the whole
// list into an exclusion: "!ART,SEA" excludes both ART and SEA.
AbilityTarget::Criterion AbilityTarget::GenerateTargetList(std::string_view list) {
  if (list.empty()) return std::nullopt;
  AbilityTargetCriterion criterion;
  // The last value ends at the text's end, so start becomes size + 1 and the loop stops. Because
  // start may equal the size, "ART," also yields a final empty value.
  for (size_t start = 0; start <= list.size();) {
    const size_t end = std::min(list.find(',', start), list.size());
    std::string value(list.substr(start, end - start));
    if (value.starts_with('!')) {
      std::erase(value, '!');
      criterion.exclude = true;
    }
    criterion.values.push_back(std::move(value));
    start = end + 1;
  }
  return criterion;
}

bool AbilityTarget::IsTargetPosDependent() const {
  return targetCondition == AbilityTargetCondition::CARD_SLOT ||
         IsOneOf(targetType, Type::ADJACENT_CARDS, Type::OPPOSITE_CARD);
}

bool AbilityTarget::TargetsMyCards() const {
  return IsOneOf(targetType, Type::THIS_CARD, Type::PLAYER_HAND, Type::BOTH_HANDS, Type::PLAYER_ALL_CARDS,
                 Type::ADJACENT_CARDS, Type::PLAYER_PLAYED, Type::BOTH_PLAYED, Type::BOTH_ALL_CARDS,
                 Type::PLAYER_DECK, Type::BOTH_DECKS, Type::PLAYER_IN_PLAY, Type::BOTH_IN_PLAY);
}

bool AbilityTarget::TargetsCardsInPlay() const {
  return IsOneOf(targetType, Type::PLAYER_IN_PLAY, Type::OPPONENT_IN_PLAY, Type::BOTH_IN_PLAY);
}

bool AbilityTarget::CanAbilityTargetUnrevealedOpponentCards() const {
  return IsOneOf(targetType, Type::OPPONENT_HAND, Type::BOTH_HANDS, Type::RANDOM_CARD_IN_EITHER_HAND,
                 Type::RANDOM_OPPONENT_CARD_IN_HAND, Type::OPPONENT_ALL_CARDS, Type::OPPOSITE_CARD,
                 Type::BOTH_ALL_CARDS, Type::OPPONENT_DECK, Type::BOTH_DECKS);
}

bool AbilityTarget::IsAbilityTargetInfoHidden() const {
  // A criterion counts by being present, whatever it holds. Albums, tags, ability types and
  // ability triggers have no influence here.
  return abilityTargetCollections || abilityTargetCardModels || abilityTargetCardTypes ||
         !targetRarity.IsDefault() || targetCondition != AbilityTargetCondition::NONE;
}

bool AbilityTarget::ShouldOverrideKnownTarget(bool randomReveal, AbilityEffectEnum effect) const {
  return randomReveal || IsOneOf(effect, AbilityEffectEnum::LOCK, AbilityEffectEnum::BURN);
}
