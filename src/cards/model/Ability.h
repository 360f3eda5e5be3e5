#pragma once
#include "cards/model/AbilityCondition.h"
#include "cards/model/AbilityTarget.h"
#include "engine/data/Json.h"

// One ability of a card or of a rule set: when it fires, on which conditions, what it does to whom, how long.
struct Ability {
  static constexpr int noRandomValue = 99999;

  AbilityTrigger abilityTrigger = AbilityTrigger::ON_PLAY;
  std::vector<AbilityCondition> abilityConditions;
  AbilityEffectEnum abilityEffect = AbilityEffectEnum::POWER;
  int abilityValue = 0;
  int abilityValueRandomMin = noRandomValue;  // both ends can be drawn
  int abilityValueRandomMax = noRandomValue;
  int abilityValueRandomSame = 0;  // 1: every target receives the same random amount
  AbilityDuration abilityDuration = AbilityDuration::NO_DURATION;
  int abilityDurationTurns = 0;
  AbilityTarget abilityTarget;
  std::optional<AbilityTarget> modifierTarget;  // the cards found here multiply the amount
  int randomReveal = 0;                         // 1: a random choice is shown as soon as the card is played
  int randomTargetSame = 0;                     // 1: takes the cards that the owner's other abilities drew
  int combo = 0;
  int isHiddenSecretAbility = 0;
  bool hasUnknownTargets = false;
  bool hasUnknownModTargets = false;

  Ability() = default;
  explicit Ability(const Json& abilityObject);

  bool IsPositionDependent() const;
  bool AreConditionsPositionDependent() const;
  bool ConditionsAreUnknown() const;
  bool TargetsAreUnknown(const AbilityTarget& target) const;
  bool RevealsAtEndOfTurn() const;
  // Then its turns are one more than its text says.
  bool BeginsAtTurnEnd() const;
  bool IsPowerEffect() const;
  bool IsEnergyEffect() const;

  template <class V>
  void Members(V&& v) {
    v("abilityTrigger", abilityTrigger);
    v("abilityConditions", abilityConditions);
    v("abilityEffect", abilityEffect);
    v("abilityValue", abilityValue);
    v("abilityValueRandomMin", abilityValueRandomMin);
    v("abilityValueRandomMax", abilityValueRandomMax);
    v("abilityValueRandomSame", abilityValueRandomSame);
    v("abilityDuration", abilityDuration);
    v("abilityDurationTurns", abilityDurationTurns);
    v("abilityTarget", abilityTarget);
    v("modifierTarget", modifierTarget);
    v("randomReveal", randomReveal);
    v("randomTargetSame", randomTargetSame);
    v("combo", combo);
    v("isHiddenSecretAbility", isHiddenSecretAbility);
    v("hasUnknownTargets", hasUnknownTargets);
    v("hasUnknownModTargets", hasUnknownModTargets);
  }

 private:
  void NormaliseDuration();
};

struct AbilityEffectCompare {
  static int Compare(const Ability& x, const Ability& y) {
    return static_cast<int>(x.abilityEffect) - static_cast<int>(y.abilityEffect);
  }
};

// The cards that make up a card's combo, and the images shown when it is played.
struct ComboTrigger {
  std::vector<std::string> comboComponents;
  std::string img;
  std::string nameImg;
};
