/*
 * Holds what an ability's target is made of: a target type, a condition, a rarity limit, counts
 * and optional lists of values. The constructor with a prefix fills these members from an ability
 * object, and the Members templates hand each of them to a visitor under a fixed name. A new
 * member therefore needs a line in Members as well, or visitors won't see it.
 */
#pragma once
#include "cards/model/AbilityEnums.h"

// Declared without its header, as it is used here just by reference.
class JsonDictionary;

// Its default, MINIMUM_RARITY with COMMON, stands for no rarity limit. IsDefault compares with a
// fresh object, so changing a default below also changes what counts as no limit.
struct AbilityTargetRarity {
  AbilityTargetRarityType targetType = AbilityTargetRarityType::MINIMUM_RARITY;
  CardRarityTier rarity = CardRarityTier::COMMON;

  bool IsDefault() const { return *this == AbilityTargetRarity(); }
  bool operator==(const AbilityTargetRarity&) const = default;

  template <class V>
  void Members(V&& v) {
    v("targetType", targetType);
    v("rarity", rarity);
  }
};

// What an ability acts on, or counts: a group of cards or a player, narrowed by criteria.
struct AbilityTarget {
  struct AbilityTargetCriterion {
    // Applies to the whole list, not to a single value.
    bool exclude = false;
    std::vector<std::string> values;

    // An exact, case-sensitive match that ignores exclude, so the caller has to apply that flag to
    // the answer.
    bool Names(std::string_view value) const { return std::ranges::find(values, value) != values.end(); }

    template <class V>
    void Members(V&& v) {
      // "not" is a reserved word in C++, so the member can't bear the name it has here.
      v("not", exclude);
      v("values", values);
    }
  };
  using Criterion = std::optional<AbilityTargetCriterion>;

  AbilityTargetType targetType = AbilityTargetType::PLAYER;
  AbilityTargetCondition targetCondition = AbilityTargetCondition::NONE;
  AbilityTargetRarity targetRarity;
  int targetValue = 0;
  bool excludeSelf = false;
  int targetCount = 0;
  // The constructor with a prefix doesn't read this one, so it stays 0 there.
  int targetThreshold = 0;
  // For each of these lists, nullopt means that the ability sets no such criterion.
  Criterion abilityTargetAlbums;
  Criterion abilityTargetCollections;
  Criterion abilityTargetCardModels;
  Criterion abilityTargetCardTypes;
  Criterion abilityTargetTags;
  Criterion abilityTargetAbilityTypes;
  Criterion abilityTargetAbilityTriggers;
  bool random = false;

  AbilityTarget() = default;
  // Reads the keys of an ability object that start with `prefix`: "target…" or "modTarget…".
  AbilityTarget(const JsonDictionary& ability, std::string_view prefix);

  bool IsTargetPosDependent() const;
  bool TargetsMyCards() const;
  bool TargetsCardsInPlay() const;
  bool CanAbilityTargetUnrevealedOpponentCards() const;
  bool IsAbilityTargetInfoHidden() const;
  bool ShouldOverrideKnownTarget(bool randomReveal, AbilityEffectEnum effect) const;

  // A list as authors write it: "ART,SEA", or "!ART" for everything but.
  static Criterion GenerateTargetList(std::string_view list);

  template <class V>
  void Members(V&& v) {
    v("targetType", targetType);
    v("targetCondition", targetCondition);
    v("targetRarity", targetRarity);
    v("targetValue", targetValue);
    v("excludeSelf", excludeSelf);
    v("targetCount", targetCount);
    v("targetThreshold", targetThreshold);
    v("abilityTargetAlbums", abilityTargetAlbums);
    v("abilityTargetCollections", abilityTargetCollections);
    v("abilityTargetCardModels", abilityTargetCardModels);
    v("abilityTargetCardTypes", abilityTargetCardTypes);
    v("abilityTargetTags", abilityTargetTags);
    v("abilityTargetAbilityTypes", abilityTargetAbilityTypes);
    v("abilityTargetAbilityTriggers", abilityTargetAbilityTriggers);
    v("random", random);
  }
};
