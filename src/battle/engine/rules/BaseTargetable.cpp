#include "battle/engine/rules/BaseTargetable.h"

#include "battle/engine/rules/PlayerValues.h"

void BaseTargetable::ApplyAbilityEffect(const AbilityEffect& effect) {
  switch (type) {
    case ITargetableType::GameCard:
      return card->AddAbilityEffect(effect);
    case ITargetableType::PPT:
    case ITargetableType::EPT:
      return side->ApplyCounterEffect(effect);
    default:
      return;  // slots and decks only have their lines drawn; their cards are targets of their own
  }
}

void BaseTargetable::RemoveAbilityEffect(const Ability& ability, const GameAgent& origin, bool previewOnly) {
  switch (type) {
    case ITargetableType::GameCard:
      return card->RemoveEffectForGameAgent(ability, origin, previewOnly);
    case ITargetableType::PPT:
    case ITargetableType::EPT:
      return side->RemoveEffect(ability, origin, previewOnly);
    default:
      return;
  }
}

BaseTargetable::TargetingLine BaseTargetable::LineFor(const AbilityEffect& effect) const {
  using enum AbilityEffectEnum;
  const int value = effect.abilityEffectValue;
  const AbilityEffectEnum kind = effect.Kind();
  if (IsOneOf(type, ITargetableType::PPT, ITargetableType::EPT)) {
    if (IsOneOf(kind, ENERGY, POWER_TURN, ENERGY_TURN)) return {value != 0, value > 0};
    if (kind == ENERGY_DRAIN) return {value != 0, value < 0};
    return {};
  }
  if (kind == POWER) return {value != 0, value > 0};
  if (kind == ENERGY) return {value != 0, value < 0};
  return {type == ITargetableType::GameCard && IsOneOf(kind, LOCK, BURN), false};
}
