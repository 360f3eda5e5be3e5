// Which of the cards in a place an ability's description means.
#include "battle/engine/rules/AbilityTargeting.h"

namespace {

using Condition = AbilityTargetCondition;

template <class Keep>
void KeepCards(GameCards& cards, Keep keep) {
  std::erase_if(cards, [&](const GameCard* card) { return !keep(*card); });
}

bool FitsCondition(const GameCard& card, Condition condition, int value) {
  const RWCardModel& model = *card.cardModel;  // as printed, whatever happened to the card since
  switch (condition) {
    case Condition::MAXIMUM_POWER:
      return model.power <= value;
    case Condition::MINIMUM_POWER:
      return model.power >= value;
    case Condition::EXACT_POWER:
      return model.power == value;
    case Condition::MAXIMUM_ENERGY:
      return model.energy <= value;
    case Condition::MINIMUM_ENERGY:
      return model.energy >= value;
    case Condition::EXACT_ENERGY:
      return model.energy == value;
    case Condition::CARD_SLOT:
      return static_cast<int>(card.inPlaySlot) == value;
    case Condition::TIMES_PLAYED:
      return card.timesPlayed == value;
    case Condition::MIN_TIMES_PLAYED:
      return card.timesPlayed >= value;
    case Condition::MAX_TIMES_PLAYED:
      return card.timesPlayed <= value;
    case Condition::BURNING:
      return card.wasBurningOnTurnStart;
    case Condition::LOCKED:
      return card.IsLocked();
    default:
      return true;
  }
}

}  // namespace

void AbilityTargeting::RemoveOpponentCards(GameCards& cards) const {
  KeepCards(cards, [&](const GameCard& card) { return &card.side == &side; });
}

void AbilityTargeting::FilterCardsByTargetDetail(GameCards& cards, const AbilityTarget& target,
                                                 bool skipUnknown) const {
  const auto filter = [&](const AbilityTarget::Criterion& criterion, bool isSecret, auto fits) {
    if (!criterion) return;
    KeepCards(cards,
              [&](const GameCard& card) { return fits(*criterion, *card.cardModel) != criterion->exclude; });
    if (skipUnknown && isSecret) RemoveOpponentCards(cards);
  };
  const auto text = [&](const AbilityTarget::Criterion& criterion, std::string RWCardModel::*key,
                        bool isSecret) {
    filter(criterion, isSecret,
           [&](const auto& listed, const RWCardModel& model) { return listed.Names(model.*key); });
  };
  const auto abilityName = [&](const AbilityTarget::Criterion& criterion, auto member) {
    filter(criterion, true, [&](const auto& listed, const RWCardModel& model) {
      return std::ranges::any_of(model.abilities, [&](const Ability& ability) {
        const std::string_view name = NameOf(ability.*member);
        return !name.empty() && listed.Names(name);
      });
    });
  };

  text(target.abilityTargetAlbums, &RWCardModel::albumKey, false);
  text(target.abilityTargetCollections, &RWCardModel::collectionKey, true);
  text(target.abilityTargetCardModels, &RWCardModel::code, true);
  text(target.abilityTargetCardTypes, &RWCardModel::acquireType, true);
  abilityName(target.abilityTargetAbilityTypes, &Ability::abilityEffect);
  abilityName(target.abilityTargetAbilityTriggers, &Ability::abilityTrigger);
  filter(target.abilityTargetTags, true, [](const auto& listed, const RWCardModel& model) {
    return std::ranges::any_of(model.tags, [&](const std::string& tag) { return listed.Names(tag); });
  });
}

void AbilityTargeting::FilterCardsByTargetCondition(GameCards& cards, const AbilityTarget& target,
                                                    bool skipUnknown) const {
  const Condition condition = target.targetCondition;
  if (condition == Condition::NONE) return;
  if (skipUnknown && condition == Condition::CARD_SLOT) return cards.clear();
  if (skipUnknown && !IsOneOf(condition, Condition::BURNING, Condition::LOCKED)) RemoveOpponentCards(cards);
  KeepCards(cards, [&](const GameCard& card) { return FitsCondition(card, condition, target.targetValue); });
}

void AbilityTargeting::FilterCardsByTargetRarity(GameCards& cards, const AbilityTargetRarity& rarity,
                                                 bool skipUnknown) const {
  if (rarity.IsDefault()) return;
  if (skipUnknown) RemoveOpponentCards(cards);
  KeepCards(cards, [&](const GameCard& card) {
    const CardRarityTier tier = card.cardModel->rarityTier();
    switch (rarity.targetType) {
      case AbilityTargetRarityType::MINIMUM_RARITY:
        return tier >= rarity.rarity;
      case AbilityTargetRarityType::MAXIMUM_RARITY:
        return tier <= rarity.rarity;
      case AbilityTargetRarityType::SPECIFIC_RARITY:
        return tier == rarity.rarity;
    }
    return true;
  });
}
