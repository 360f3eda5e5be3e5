#include "cards/model/Ability.h"

#include "cards/model/JsonDictionary.h"

Ability::Ability(const Json& abilityObject) {
  const JsonDictionary ability(abilityObject);
  abilityTrigger = static_cast<AbilityTrigger>(ability.GetInt("trigger"));

  for (int n = 1;; n++) {
    const int type = ability.GetInt(fmt::format("condition{}", n));
    if (type == 0) break;
    const int value = ability.GetInt(fmt::format("conditionValue{}", n), AbilityCondition::valueNotSent);
    const std::string target = ability.GetString(fmt::format("conditionTarget{}", n));
    const int comparison =
        ability.GetInt(fmt::format("conditionOperator{}", n), AbilityCondition::operatorNotSent);
    abilityConditions.emplace_back(type, value, target, comparison);
  }

  abilityEffect = static_cast<AbilityEffectEnum>(ability.GetInt("effect"));
  abilityValue = ability.GetInt("value");
  abilityValueRandomMin = ability.GetInt("abilityValueRandomMin", noRandomValue);
  abilityValueRandomMax = ability.GetInt("abilityValueRandomMax", noRandomValue);
  abilityValueRandomSame = ability.GetInt("abilityValueRandomSame");
  abilityDuration = static_cast<AbilityDuration>(ability.GetInt("duration"));
  abilityDurationTurns = ability.GetInt("durationValue");
  abilityTarget = AbilityTarget(ability, "target");
  combo = ability.GetInt("combo");
  randomReveal = ability.GetInt("randomReveal");
  randomTargetSame = ability.GetInt("randomTargetSame");
  isHiddenSecretAbility = ability.GetInt("hidden");
  if (ability.GetInt("modTarget", -1) >= 0) modifierTarget = AbilityTarget(ability, "modTarget");

  NormaliseDuration();
  if (abilityTrigger == AbilityTrigger::ON_PLAY) {
    hasUnknownTargets = TargetsAreUnknown(abilityTarget);
    hasUnknownModTargets = modifierTarget && TargetsAreUnknown(*modifierTarget);
  }
}

void Ability::NormaliseDuration() {
  using enum AbilityDuration;
  const AbilityDuration sent = abilityDuration;
  if (IsOneOf(sent, THIS_TURN, NEXT_TURN)) {
    abilityDuration = NUMBER_OF_TURNS;
    abilityDurationTurns = static_cast<int>(sent);
  }
  const bool targetsPlayer = IsOneOf(abilityTarget.targetType, AbilityTargetType::PLAYER,
                                     AbilityTargetType::OPPONENT, AbilityTargetType::BOTH);
  if (sent == UNTIL_AFFECTED_RECYCLED && targetsPlayer) abilityDuration = UNTIL_RESPONSIBLE_RECYCLED;

  // That end must not use up a turn.
  if (abilityDuration == NUMBER_OF_TURNS && BeginsAtTurnEnd() && abilityDurationTurns < INT32_MAX)
    abilityDurationTurns++;
}

bool Ability::BeginsAtTurnEnd() const {
  return abilityTrigger == AbilityTrigger::ON_RECYCLE && abilityEffect != AbilityEffectEnum::ENERGY_TURN;
}

bool Ability::IsPositionDependent() const {
  return AreConditionsPositionDependent() || abilityTarget.IsTargetPosDependent() ||
         (modifierTarget && modifierTarget->IsTargetPosDependent());
}

bool Ability::AreConditionsPositionDependent() const {
  return std::ranges::any_of(abilityConditions, &AbilityCondition::IsConditionPositionDependent);
}

bool Ability::ConditionsAreUnknown() const {
  return std::ranges::any_of(abilityConditions, &AbilityCondition::IsUnknownUntilReveal);
}

bool Ability::TargetsAreUnknown(const AbilityTarget& target) const {
  if (target.ShouldOverrideKnownTarget(randomReveal == 1, abilityEffect)) return false;
  return target.random || target.IsTargetPosDependent() || target.TargetsCardsInPlay() ||
         (target.CanAbilityTargetUnrevealedOpponentCards() && target.IsAbilityTargetInfoHidden());
}

bool Ability::RevealsAtEndOfTurn() const {
  return abilityTrigger == AbilityTrigger::ON_PLAY &&
         (hasUnknownTargets || hasUnknownModTargets || ConditionsAreUnknown());
}

bool Ability::IsPowerEffect() const {
  return IsOneOf(abilityEffect, AbilityEffectEnum::POWER, AbilityEffectEnum::POWER_TURN);
}

bool Ability::IsEnergyEffect() const {
  return IsOneOf(abilityEffect, AbilityEffectEnum::ENERGY, AbilityEffectEnum::ENERGY_TURN,
                 AbilityEffectEnum::ENERGY_DRAIN);
}
