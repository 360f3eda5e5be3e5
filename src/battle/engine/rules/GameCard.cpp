#include "battle/engine/rules/GameCard.h"

#include "battle/engine/rules/MatchState.h"
#include "engine/data/Unicode.h"

namespace {
int SumOf(const std::vector<AbilityEffect>& effects, AbilityEffectEnum kind) {
  int sum = 0;
  for (const AbilityEffect& effect : effects)
    if (effect.Kind() == kind) sum += effect.abilityEffectValue;
  return sum;
}
}  // namespace

GameCard::GameCard(PlayerValues& side, std::shared_ptr<const RWCardModel> model)
    : GameAgent(side), cardModel(std::move(model)), abilityTarget(side, *this) {
  abilities = cardModel->abilities;
}

GameCard::GameCard(const GameCard& other)
    : GameAgent(other),
      cardModel(other.cardModel),
      position(other.position),
      inPlaySlot(other.inPlaySlot),
      positionIndex(other.positionIndex),
      isFaceUp(other.isFaceUp),
      boostedKey(other.boostedKey),
      timesPlayed(other.timesPlayed),
      wasBurningOnTurnStart(other.wasBurningOnTurnStart),
      totalBurnValue(other.totalBurnValue),
      original(other.original),
      abilityTarget(other.side, *this) {
  for (const AbilityEffect& effect : other.effects) effects.push_back(effect.ForHistory());
}

std::shared_ptr<GameCard> GameCard::CloneGameCard(const GameCard& card) {
  return std::shared_ptr<GameCard>(new GameCard(card));
}

std::string GameCard::CodeWithPlayerId() const { return (IsOpponents() ? "O-" : "P-") + cardModel->code; }

std::string GameCard::ReadableName() const { return ToUpper(RemoveAccents(cardModel->name)); }

std::string GameCard::SeedOwner() const { return side.customerID; }

int GameCard::SumOfEffects(AbilityEffectEnum kind) const { return SumOf(effects, kind); }

int GameCard::PowerWith(int effects) const {
  return std::max(0, cardModel->power + effects + environmentBonus - totalBurnValue);
}

int GameCard::GetCurrentPower() const { return PowerWith(SumOfEffects(AbilityEffectEnum::POWER)); }

int GameCard::GetShownPower() const {
  return PowerWith(SumOfEffects(AbilityEffectEnum::POWER) +
                   SumOf(withdrawnPreviews, AbilityEffectEnum::POWER));
}

int GameCard::GetCurrentEnergy() const {
  return std::max(0, cardModel->energy + SumOfEffects(AbilityEffectEnum::ENERGY));
}

int GameCard::GetShownEnergy() const {
  return std::max(0, cardModel->energy + SumOfEffects(AbilityEffectEnum::ENERGY) +
                         SumOf(withdrawnPreviews, AbilityEffectEnum::ENERGY));
}

int GameCard::ForeseeableEnergy() const {
  int energy = cardModel->energy;
  for (const AbilityEffect& effect : effects)
    if (effect.Kind() == AbilityEffectEnum::ENERGY &&
        !(effect.cameAfterPlacing && effect.abilityEffectValue > 0))
      energy += effect.abilityEffectValue;
  return std::max(0, energy);
}

bool GameCard::HasEffect(AbilityEffectEnum kind) const {
  return std::ranges::find(effects, kind, &AbilityEffect::Kind) != effects.end();
}

bool GameCard::IsShownWith(AbilityEffectEnum kind) const {
  return HasEffect(kind) ||
         std::ranges::find(withdrawnPreviews, kind, &AbilityEffect::Kind) != withdrawnPreviews.end();
}

bool GameCard::WasLockedBeforePlacing() const {
  return std::ranges::any_of(effects, [](const AbilityEffect& effect) {
    return effect.Kind() == AbilityEffectEnum::LOCK && !effect.onPlayPreview;
  });
}

bool GameCard::ShouldAnyAbilitiesWaitUntilEndOfTurn() const {
  return std::ranges::any_of(abilities, &Ability::RevealsAtEndOfTurn);
}

bool GameCard::ShouldThisEffectBeHiddenFromPlayer(const AbilityEffect& effect) const {
  const bool alwaysSeen = IsOneOf(effect.Kind(), AbilityEffectEnum::LOCK, AbilityEffectEnum::BURN);
  return IsOpponents() && !effect.isOriginKnown && !alwaysSeen;
}

bool GameCard::DoCardsMatch(const GameCard& other) const {
  const auto same = [](const AbilityEffect& a, const AbilityEffect& b) {
    return a.ability == b.ability && a.abilityEffectValue == b.abilityEffectValue &&
           a.durationRemaining == b.durationRemaining;
  };
  return &side == &other.side && std::ranges::equal(effects, other.effects, same) &&
         GetCurrentPower() == other.GetCurrentPower() && GetCurrentEnergy() == other.GetCurrentEnergy();
}

void GameCard::AddAbilityEffect(AbilityEffect effect) {
  effect.onPlayPreview = Match().IsPlacingCards();
  effect.cameAfterPlacing = Match().gameState == MatchState::GameState::RESOLVING_CARDS;
  effects.push_back(effect);
  if (ShouldThisEffectBeHiddenFromPlayer(effect)) return;
  Match().view->ShowEffect(effects.back(), abilityTarget);
  UpdateOverlay();
}

void GameCard::RemoveEffectForGameAgent(const Ability& ability, const GameAgent& agent, bool previewOnly) {
  const auto isMeant = [&](const AbilityEffect& effect) {
    return effect.IsFrom(ability, agent) && (effect.onPlayPreview || !previewOnly);
  };
  // Previews withdrawn once all cards are placed come back soon: nothing on the card jumps.
  const bool comesBack = previewOnly && !Match().IsPlacingCards();
  if (comesBack) std::ranges::copy_if(effects, std::back_inserter(withdrawnPreviews), isMeant);
  if (std::erase_if(effects, isMeant) > 0 && !comesBack) UpdateOverlay();
}

void GameCard::ForgetPreviewsOf(const GameAgent& agent) {
  std::erase_if(withdrawnPreviews,
                [&](const AbilityEffect& effect) { return effect.agentResponsible == &agent; });
}

void GameCard::RemoveLockEffects() {
  std::erase_if(effects,
                [](const AbilityEffect& effect) { return effect.Kind() == AbilityEffectEnum::LOCK; });
  UpdateOverlay();
}

void GameCard::UpdateBurn() {
  wasBurningOnTurnStart = IsBurning();
  if (!wasBurningOnTurnStart) return;
  const int before = totalBurnValue;
  const int burn = ThisTurnBurnValue();
  totalBurnValue = std::min(before + burn, cardModel->power);
  Match().view->ShowBurn(*this, totalBurnValue - before, before + burn >= cardModel->power);
  UpdateOverlay();
}

template <class Condition>
void GameCard::ExpireEffects(Condition hasEnded) {
  int powerBack = 0;
  std::erase_if(effects, [&](AbilityEffect& effect) {
    if (!hasEnded(effect)) return false;
    if (effect.Kind() == AbilityEffectEnum::POWER) powerBack -= effect.abilityEffectValue;
    return true;
  });
  if (powerBack > 0) requiresHealAnim = true;
  if (powerBack < 0) requiresSweepAnim = true;
  UpdateOverlay();
}

void GameCard::UpdateEffectsEndOfTurn() {
  ExpireEffects([](AbilityEffect& effect) {
    effect.onPlayPreview = effect.cameAfterPlacing = false;
    // An effect that began with no turns left stays.
    return effect.durationRemaining == AbilityDuration::NUMBER_OF_TURNS &&
           --effect.durationRemainingTurns == 0;
  });
}

void GameCard::UpdateEffectsEndOfRound() {
  ExpireEffects([](const AbilityEffect& effect) {
    return effect.durationRemaining == AbilityDuration::UNTIL_ROUND_END;
  });
}

void GameCard::RecycleCard() {
  totalBurnValue = 0;
  std::erase_if(effects, [](const AbilityEffect& effect) {
    return effect.durationRemaining == AbilityDuration::UNTIL_AFFECTED_RECYCLED ||
           effect.Kind() == AbilityEffectEnum::BURN;
  });
  for (const Ability& ability : abilities)
    if (ability.abilityDuration == AbilityDuration::UNTIL_RESPONSIBLE_RECYCLED)
      RemoveOnRecycleEffectsForAbility(ability);
  requiresHealAnim = requiresSweepAnim = false;
}

void GameCard::ApplyArenaBoost(const RoundLozenge& round) {
  const auto [key, boost] = round.BoostFor(*cardModel);
  boostedKey = key;
  environmentBonus = boost;
  shownArenaBonus = std::min(shownArenaBonus, boost);
  UpdateOverlay();
}

void GameCard::UpdateOverlay() {
  Match().view->UpdateOverlay(*this);
  requiresHealAnim = requiresSweepAnim = false;
}
