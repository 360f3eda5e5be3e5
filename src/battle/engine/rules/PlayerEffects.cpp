// The effects on a side itself: its energy pool, its power and energy per turn.
#include "battle/engine/rules/MatchState.h"
#include "engine/data/Log.h"

void PlayerValues::ApplyCounterEffect(const AbilityEffect& effect) {
  using enum AbilityEffectEnum;
  int value = effect.abilityEffectValue;
  switch (effect.Kind()) {
    case POWER_TURN:
    case ENERGY_TURN:
      playerAbilityEffects.push_back(effect);
      playerAbilityEffects.back().onPlayPreview = match.IsPlacingCards();
      break;
    case ENERGY_DRAIN:
      // What the rules drain goes to neither side.
      if (&effect.agentResponsible->side != this || !effect.agentResponsible->Card()) value = -value;
      [[fallthrough]];
    case ENERGY:
      energyStartOfTurn += value;
      poolChanges.push_back({effect.ability, effect.agentResponsible, value, match.IsPlacingCards()});
      if (match.gameState == MatchState::GameState::RESOLVING_CARDS)
        energyLostSincePlacing -= std::min(value, 0);
      break;
    default:
      LogError("Invalid Value to Target - {}", NameOf(effect.Kind()));
      return;
  }
  AbilityEffect shown = effect;
  match.view->ShowEffect(shown, effect.Kind() == POWER_TURN ? pptTarget : eptTarget);
  if (!effect.animPlayed) match.view->PlayScoreAnimations(*this, effect.Kind(), value);
  match.view->UpdateManaBar();
}

void PlayerValues::RemoveEffect(const Ability& ability, const GameAgent& agent, bool previewOnly) {
  RemovePlayerEffects([&](const AbilityEffect& effect) {
    return effect.IsFrom(ability, agent) && (effect.onPlayPreview || !previewOnly);
  });
  // Energy that a card gave when it was placed goes when the card is taken back.
  std::erase_if(poolChanges, [&](const PoolChange& change) {
    if (!change.isPreview || change.ability != &ability || change.agent != &agent) return false;
    energyStartOfTurn -= change.value;
    return true;
  });
  match.view->UpdateManaBar();
}

bool PlayerValues::AwaitsPreviews() const {
  return std::ranges::any_of(match.myPlayerValues.playerCards,
                             [this](const GameCard& card) { return card.OwesPreviewOn(*this); });
}

template <class Condition>
void PlayerValues::RemovePlayerEffects(Condition hasEnded) {
  int power = 0, energy = 0;
  std::erase_if(playerAbilityEffects, [&](AbilityEffect& effect) {
    if (!hasEnded(effect)) return false;
    (effect.Kind() == AbilityEffectEnum::POWER_TURN ? power : energy) -= effect.abilityEffectValue;
    return true;
  });
  if (AwaitsPreviews()) return;
  if (power != 0) match.view->PlayScoreAnimations(*this, AbilityEffectEnum::POWER_TURN, power);
  if (energy != 0) match.view->PlayScoreAnimations(*this, AbilityEffectEnum::ENERGY_TURN, energy);
  match.view->UpdateManaBar();
}

namespace {
bool HasUsedItsLastTurn(AbilityEffect& effect) {
  return effect.durationRemaining == AbilityDuration::NUMBER_OF_TURNS && effect.durationRemainingTurns-- <= 1;
}
}  // namespace

// Energy per turn counts turns by the gains that it was part of.
void PlayerValues::UpdateEffectsAfterEnergyGain() {
  RemovePlayerEffects([](AbilityEffect& effect) {
    return effect.Kind() == AbilityEffectEnum::ENERGY_TURN && HasUsedItsLastTurn(effect);
  });
}

void PlayerValues::UpdateEffectsEndOfTurn() {
  for (GameCard& card : playerCards) card.UpdateEffectsEndOfTurn();
  RemovePlayerEffects([](AbilityEffect& effect) {
    effect.onPlayPreview = false;
    return effect.Kind() != AbilityEffectEnum::ENERGY_TURN && HasUsedItsLastTurn(effect);
  });
  poolChanges.clear();
  energyLostSincePlacing = 0;
}

void PlayerValues::UpdateEffectsEndOfRound() {
  for (GameCard& card : playerCards) card.UpdateEffectsEndOfRound();
  RemovePlayerEffects([](const AbilityEffect& effect) {
    return effect.durationRemaining == AbilityDuration::UNTIL_ROUND_END;
  });
}

bool PlayerValues::HasOverspent() const {
  int foreseeableCost = 0;
  for (const GameCard* card : CardsInPlay()) foreseeableCost += card->ForeseeableEnergy();
  const int poolBefore = energyStartOfTurn + CurrentEnergyCost(true) + energyLostSincePlacing;
  return foreseeableCost > std::max(poolBefore, 0);
}
