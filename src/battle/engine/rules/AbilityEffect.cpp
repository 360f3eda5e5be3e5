#include "battle/engine/rules/AbilityEffect.h"

#include "battle/engine/rules/AbilityTargeting.h"
#include "battle/engine/rules/GameAgent.h"

namespace {

bool IsOriginKnownFor(const GameAgent& agent, const Ability& ability) {
  const bool hidden = IsOneOf(ability.abilityTrigger, AbilityTrigger::START_OF_TURN, AbilityTrigger::ON_DRAW);
  return !hidden || !agent.IsOpponents() || !agent.Card();
}

bool Harms(AbilityEffectEnum kind, int value) {
  using enum AbilityEffectEnum;
  switch (kind) {
    case POWER:
    case POWER_TURN:
    case ENERGY_TURN:
      return value <= 0;
    case ENERGY:
      return value > 0;
    case LOCK:
    case BURN:
      return true;
    default:
      return false;
  }
}

}  // namespace

AbilityEffect::AbilityEffect(GameAgent& agent, const Ability& ability, int value)
    : ability(&ability),
      durationRemaining(ability.abilityDuration),
      durationRemainingTurns(ability.abilityDurationTurns),
      agentResponsible(&agent),
      isOriginKnown(IsOriginKnownFor(agent, ability)),
      abilityEffectValue(value),
      isDebuff(Harms(ability.abilityEffect, value)) {}

AbilityEffect AbilityEffect::ForHistory() const {
  AbilityEffect copy = *this;
  copy.animPlayed = copy.targetingLinePlayed = copy.onPlayPreview = false;
  return copy;
}
