#include "battle/engine/rules/GameAgent.h"

#include "battle/engine/rules/AbilityConditions.h"
#include "battle/engine/rules/AbilityTargeting.h"
#include "battle/engine/rules/DeterministicRandom.h"
#include "battle/engine/rules/MatchState.h"

namespace {

auto* FindState(auto& states, const Ability& ability) {
  const auto found = std::ranges::find(states, &ability, &GameAgent::AbilityResolveState::ability);
  return found == states.end() ? nullptr : &*found;
}

void RemoveEffects(const GameAgent::AbilityResolveState& state, GameAgent& origin, bool previewOnly) {
  for (const auto& target : state.targets)
    if (target.resolved) target.target->RemoveAbilityEffect(*state.ability, origin, previewOnly);
}

}  // namespace

GameAgent::AbilityTargetState* GameAgent::AbilityResolveState::Find(const BaseTargetable* target) {
  const auto found = std::ranges::find(targets, target, &AbilityTargetState::target);
  return found == targets.end() ? nullptr : &*found;
}

MatchState& GameAgent::Match() const { return side.match; }

bool GameAgent::IsOpponents() const { return side.IsOpponents(); }

int GameAgent::GetRandomSeed(const Ability& ability, int targetIndex) const {
  const bool owned = !abilities.empty() && &ability >= &abilities.front() && &ability <= &abilities.back();
  const auto index = owned ? &ability - &abilities.front() : -1;
  const MatchState& match = Match();
  const std::string text = fmt::format("{}{}{}{}{}{}", match.gameID, match.arenaKeys, SeedOwner(), SeedName(),
                                       index, match.turnNumber + 3 * match.roundNumber);
  const auto hash = static_cast<uint32_t>(DeterministicHash::GetDeterministicHashCode(text));
  return static_cast<int>(hash + static_cast<uint32_t>(targetIndex));
}

bool GameAgent::HasOnlyHiddenAbilities() const {
  const auto isHidden = [](const Ability& ability) { return ability.isHiddenSecretAbility != 0; };
  return !abilities.empty() && std::ranges::all_of(abilities, isHidden);
}

// Random choices spread over different cards. One that was shown when its card was placed comes first, so
// that it stays the same once the hidden ones are made.
std::vector<const Ability*> GameAgent::AbilitiesInOrderOfChoice() const {
  std::vector<const Ability*> order;
  for (const Ability& ability : abilities) order.push_back(&ability);
  std::ranges::stable_partition(order, [](const Ability* ability) {
    return ability->abilityTarget.random && ability->randomReveal == 1;
  });
  return order;
}

bool GameAgent::EstablishAbilityTargets(AbilityTrigger currentTrigger) {
  const GameCards myCards = side.CardsInPlay();
  const GameCards opponentCards = side.Opponent().CardsInPlay();
  const AbilityTargeting targeting(side);
  bool hasNewTargets = false;
  bool revealsLater = false;

  for (const Ability* ability : AbilitiesInOrderOfChoice()) {
    const float met =
        AbilityConditions(side).CheckConditions(*this, *ability, currentTrigger, myCards, &opponentCards);
    if (met != 1) continue;
    revealsLater |= ability->RevealsAtEndOfTurn();
    const int count = targeting.GetAbilityValueCount(*this, *ability);
    if (count == 0) continue;
    const std::vector<BaseTargetable*> targets = targeting.GetAllTargetsForAbility(*this, *ability);
    AbilityResolveState& state = StateOf(*ability);
    for (size_t i = 0; i < targets.size(); i++) {
      if (state.Find(targets[i])) continue;
      state.targets.push_back(
          {targets[i], targeting.GetAbilityValue(*this, *ability, count, static_cast<int>(i))});
      hasNewTargets = true;
    }
  }
  if (hasNewTargets || revealsLater) Match().view->AbilityActive(*this, true, 0);
  return hasNewTargets;
}

void GameAgent::TriggerLinesAndAbilities() {
  BattleView& view = *Match().view;
  for (const AbilityResolveState& state : abilityResolveStates)
    for (const AbilityTargetState& target : state.targets)
      if (!target.resolved && !WasShown(*state.ability, target))
        view.ShowTargetingLine({*this, *state.ability, target.abilityValue}, *target.target);

  for (const AbilityResolveState& state : shownPreviews)
    for (const AbilityTargetState& target : state.targets)
      if (GameCard* card = target.target->GetGameCard()) card->ForgetPreviewsOf(*this);

  const bool placing = Match().IsPlacingCards();
  bool revealsLater = false;
  for (AbilityResolveState& state : abilityResolveStates) {
    ApplyPending(state);
    revealsLater |= placing && state.ability->RevealsAtEndOfTurn();
    if (!placing && state.ability->abilityDuration == AbilityDuration::UNTIL_RESPONSIBLE_RECYCLED)
      KeepUntilRecycled(state);
  }
  std::erase_if(abilityResolveStates, [&](const AbilityResolveState& state) {
    return !placing || state.ability->abilityTrigger != AbilityTrigger::ON_PLAY;
  });
  shownPreviews.clear();
  if (!revealsLater) view.AbilityActive(*this, false, 1);
  view.TargetingLinesDone(*this, placing);
}

bool GameAgent::WasShown(const Ability& ability, const AbilityTargetState& target) {
  AbilityResolveState* shown = FindState(shownPreviews, ability);
  const AbilityTargetState* before = shown ? shown->Find(target.target) : nullptr;
  return before && before->abilityValue == target.abilityValue;
}

void GameAgent::ApplyPending(AbilityResolveState& state) {
  for (AbilityTargetState& target : state.targets) {
    if (target.resolved) continue;
    AbilityEffect effect(*this, *state.ability, target.abilityValue);
    effect.animPlayed = effect.targetingLinePlayed = WasShown(*state.ability, target);
    target.resolved = true;
    target.target->ApplyAbilityEffect(effect);
  }
}

// An ability may fire in several turns before its owner is recycled: all its targets count.
void GameAgent::KeepUntilRecycled(const AbilityResolveState& state) {
  AbilityResolveState* kept = FindState(abilityRecycleStates, *state.ability);
  if (!kept) {
    abilityRecycleStates.push_back(state);
    return;
  }
  for (const AbilityTargetState& target : state.targets)
    if (!kept->Find(target.target)) kept->targets.push_back(target);
}

GameAgent::AbilityResolveState& GameAgent::StateOf(const Ability& ability) {
  if (AbilityResolveState* state = FindState(abilityResolveStates, ability)) return *state;
  return abilityResolveStates.emplace_back(&ability);
}

const GameAgent::AbilityResolveState* GameAgent::GetTargetsForAbility(const Ability& ability) const {
  return FindState(abilityResolveStates, ability);
}

void GameAgent::RemoveOnPlayEffectsForAbility(const Ability& ability) {
  const AbilityResolveState* state = FindState(abilityResolveStates, ability);
  if (!state) return;
  RemoveEffects(*state, *this, Match().IsPlacingCards());
  std::erase_if(abilityResolveStates,
                [&](const AbilityResolveState& other) { return other.ability == &ability; });
}

void GameAgent::RemoveOnRecycleEffectsForAbility(const Ability& ability) {
  const AbilityResolveState* state = FindState(abilityRecycleStates, ability);
  if (!state) return;
  RemoveEffects(*state, *this, false);
  std::erase_if(abilityRecycleStates,
                [&](const AbilityResolveState& other) { return other.ability == &ability; });
}

void GameAgent::WithdrawPreview() {
  shownPreviews = std::exchange(abilityResolveStates, {});
  for (const AbilityResolveState& state : shownPreviews) RemoveEffects(state, *this, true);
}

bool GameAgent::OwesPreviewOn(const PlayerValues& itsSide) const {
  return std::ranges::any_of(shownPreviews, [&](const AbilityResolveState& state) {
    return std::ranges::any_of(
        state.targets, [&](const AbilityTargetState& target) { return &target.target->Side() == &itsSide; });
  });
}

void GameRulesAgent::SetAbilities(const std::vector<Ability>& list) {
  ruleAbilities = list;
  AbilityConditions::ResolveCollections(ruleAbilities, *Match().catalogue);
  abilities = ruleAbilities;
}
