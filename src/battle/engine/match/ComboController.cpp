#include "battle/engine/match/ComboController.h"

#include "battle/engine/match/GameDataTracker.h"
#include "battle/engine/rules/AbilityConditions.h"
#include "battle/engine/rules/MatchState.h"

namespace {

bool IsComplete(const ComboTrigger& combo, const GameCards& cards) {
  std::vector<std::string_view> found;
  for (const std::string& code : combo.comboComponents) {
    const bool isPlayed =
        std::ranges::any_of(cards, [&](const GameCard* card) { return card->cardModel->code == code; });
    if (isPlayed && std::ranges::find(found, code) == found.end()) found.push_back(code);
  }
  return found.size() == combo.comboComponents.size();
}

bool HasComboAbility(PlayerValues& side, const GameCard& card, const GameCards& cards) {
  const GameCards opponentCards = side.Opponent().CardsInPlay();
  return std::ranges::any_of(card.abilities, [&](const Ability& ability) {
    return ability.combo == 1 && AbilityConditions(side).CheckConditions(
                                     card, ability, AbilityTrigger::ON_PLAY, cards, &opponentCards) == 1;
  });
}

}  // namespace

// The first card whose own combo is complete decides. Until then a card with a combo ability proposes its
// combo, which only a larger one replaces.
ComboController::Combo ComboController::FindCombo(PlayerValues& side, const GameCards& playedCards) {
  Combo combo;
  for (const GameCard* card : playedCards) {
    const ComboTrigger* own = card->cardModel->comboTrigger ? &*card->cardModel->comboTrigger : nullptr;
    if (own) {
      combo.name = card->cardModel->comboName;
      const bool isLarger =
          !combo.trigger || own->comboComponents.size() > combo.trigger->comboComponents.size();
      if (isLarger && IsComplete(*own, playedCards)) {
        combo.trigger = own;
        return combo;
      }
    }
    if (HasComboAbility(side, *card, playedCards)) combo.trigger = own;
  }
  return combo;
}

Routine ComboController::CheckForCombos(PlayerValues& side, GameDataTracker& tracker) {
  const Combo combo = FindCombo(side, side.CardsInPlay());
  if (!combo.trigger) co_return;
  side.comboCount++;
  const bool isPlayer = !side.IsOpponents();
  if (isPlayer && !combo.name.empty()) tracker.ComboPlayed(combo.name);
  co_await side.match.view->PlayCombo(isPlayer, *combo.trigger);
}
