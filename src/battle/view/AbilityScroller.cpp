#include "battle/view/AbilityScroller.h"

#include "app/Localised.h"
#include "engine/data/Unicode.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Theme.h"

namespace {

Registered<AbilityScroller> scrollers;
Registered<AbilityEffectCellViewV2> cells;
Registered<AbilityEffectV2Header> headers;
Registered<AbilityEffectCellView> olderCells;

std::string DurationText(const AbilityEffect& effect) {
  switch (effect.durationRemaining) {
    case AbilityDuration::UNTIL_AFFECTED_RECYCLED:
      return Localised::Of("Until Played");
    case AbilityDuration::UNTIL_ROUND_END:
      return Localised::Of("Ends this round");
    case AbilityDuration::UNTIL_GAME_END:
      return Localised::Of("Permanent");
    case AbilityDuration::UNTIL_RESPONSIBLE_RECYCLED:
      return Localised::Of("Until ability played");
    case AbilityDuration::NUMBER_OF_TURNS:
      if (effect.durationRemainingTurns == 1) return Localised::Of("Ends this turn");
      if (effect.durationRemainingTurns == 2) return Localised::Of("Ends next turn");
      return Localised::Of("Ends in [NUMBER] turns", effect.durationRemainingTurns);
    default:
      return "";
  }
}

// An entry's colour tells its kind; the header above it and the sign whether it is good.
struct Look {
  const char* icon = "";
  ThemeColour colour = "ink";
  bool perTurn = false;
};

Look LookOf(const CardEffect& effect) {
  constexpr Look power{"Text/power", "power"}, burn{"Text/burn", "burn"};
  if (effect.type == CardEffect::EffectType::ARENA_BOOST) return power;
  if (effect.type == CardEffect::EffectType::TOTAL_BURN) return burn;
  switch (effect.ability->Kind()) {
    case AbilityEffectEnum::POWER:
      return power;
    case AbilityEffectEnum::POWER_TURN:
      return {"Text/power", "power", true};
    case AbilityEffectEnum::ENERGY:
      return {"Text/energy", "energy"};
    case AbilityEffectEnum::ENERGY_TURN:
      return {"Text/energy", "energy", true};
    case AbilityEffectEnum::LOCK:
      return {"Text/lock", "lock"};
    case AbilityEffectEnum::BURN:
      return burn;
    default:
      return {};
  }
}

// A lock has no size, and a burn always takes.
std::string ValueText(const CardEffect& effect) {
  const bool isAbility = effect.ability.has_value();
  if (isAbility && effect.ability->Kind() == AbilityEffectEnum::LOCK)
    return effect.value == 0 ? "" : std::to_string(effect.value);
  const bool burns = !isAbility ? effect.isDebuff : effect.ability->Kind() == AbilityEffectEnum::BURN;
  if (burns) return fmt::format("-{}", std::abs(effect.value));
  return fmt::format("{}{}", effect.value < 0 ? "" : "+", effect.value);
}

std::string TitleText(const CardEffect& effect) {
  if (effect.ability) {
    if (!effect.ability->isOriginKnown) return "????";
    const GameAgent& agent = *effect.ability->agentResponsible;
    return agent.Card() ? agent.ReadableName() : Localised::Of(agent.ReadableName());
  }
  return Localised::Of(effect.type == CardEffect::EffectType::TOTAL_BURN ? "Total Burn Damage"
                                                                         : "ARENA BOOST");
}

std::string DurationText(const CardEffect& effect) {
  if (effect.ability) return DurationText(*effect.ability);
  return Localised::Of(effect.type == CardEffect::EffectType::TOTAL_BURN ? "Burn affects your base power unt"
                                                                         : "Ends this round");
}

// What lies behind an effect in the older list.
std::string PictureOf(const CardEffect& effect) {
  if (effect.type == CardEffect::EffectType::TOTAL_BURN) return "burnt-detail";
  const AbilityEffectEnum kind = effect.ability ? effect.ability->Kind() : AbilityEffectEnum::POWER;
  if (kind == AbilityEffectEnum::LOCK) return "lock-detail";
  if (kind == AbilityEffectEnum::BURN) return "burning-detail";
  const bool isEnergy = IsOneOf(kind, AbilityEffectEnum::ENERGY, AbilityEffectEnum::ENERGY_TURN);
  const bool isGood = kind == AbilityEffectEnum::ENERGY ? effect.value < 0 : effect.value >= 0;  // a cost
  return std::string(isGood ? "positive-" : "negative-") + (isEnergy ? "energy" : "power");
}

}  // namespace

CardEffect::List CardEffect::OfCard(const GameCard& card) {
  std::vector<const AbilityEffect*> effects;
  for (const AbilityEffect& effect : card.effects) effects.push_back(&effect);
  List list = Consolidate(effects, EffectType::ABILITY);
  if (card.totalBurnValue > 0) {
    const auto firstDebuff = std::ranges::find(list, true, &CardEffect::isDebuff);
    list.insert(firstDebuff, {EffectType::TOTAL_BURN, {}, card.totalBurnValue, true});
  }
  if (card.environmentBonus > 0)
    list.insert(list.begin(), {EffectType::ARENA_BOOST, {}, card.environmentBonus, false});
  return list;
}

CardEffect::List CardEffect::Consolidate(const std::vector<const AbilityEffect*>& effects, EffectType type) {
  OrderedMap<std::string, std::vector<const AbilityEffect*>> groups;
  for (const AbilityEffect* effect : effects) {
    const std::string key = fmt::format(
        "{} {} {} {}", effect->agentResponsible->CodeWithPlayerId(), static_cast<int>(effect->Kind()),
        static_cast<int>(effect->durationRemaining), effect->durationRemainingTurns);
    groups[key].push_back(effect);
  }
  List list;
  for (const auto& [key, members] : groups) {
    int sum = 0;
    for (const AbilityEffect* member : members) sum += member->abilityEffectValue;
    const auto likeTheSum = std::ranges::find_if(
        members, [&](const AbilityEffect* member) { return (member->abilityEffectValue < 0) == (sum < 0); });
    const AbilityEffect* shown = likeTheSum == members.end() ? members.front() : *likeTheSum;
    list.push_back({type, *shown, sum, shown->isDebuff});
  }
  std::ranges::stable_partition(list, [](const CardEffect& effect) { return !effect.isDebuff; });
  return list;
}

void AbilityScroller::Bind(Binder& bind) {
  bind("scroller", scroller).Choice("cellAlignment", cellAlignment, {"top", "center", "bottom"});
  bind.Value("older", older);
}

void AbilityScroller::Load(const CardEffect::List& cardEffects) {
  rows.clear();
  for (const CardEffect& effect : cardEffects) {
    if (rows.empty() || rows.back().isDebuff != effect.isDebuff) rows.push_back({{}, effect.isDebuff});
    rows.push_back({effect, effect.isDebuff});
  }
  AlignCells(*scroller, *this, cellAlignment);
  scroller->SetSource(*this);
  scroller->ReloadData();
}

CellView* AbilityScroller::GetCellView(ListView& list, int dataIndex, int) {
  const Row& row = rows[dataIndex];
  if (!row.effect) {
    auto& header = list.TakeCell<AbilityEffectV2Header>("Battle/EffectHeader");
    header.SetDisplay(row.isDebuff);
    return &header;
  }
  if (older) {
    auto& cell = list.TakeCell<AbilityEffectCellView>("Battle/OlderEffectCell");
    cell.SetEffect(*row.effect);
    return &cell;
  }
  auto& cell = list.TakeCell<AbilityEffectCellViewV2>("Battle/EffectCell");
  cell.SetEffect(*row.effect);
  return &cell;
}

void AbilityEffectCellViewV2::Bind(Binder& bind) {
  bind("icon", icon)("perTurnMark", perTurnMark)("titleLabel", titleLabel);
  bind("durationLabel", durationLabel)("valueLabel", valueLabel);
}

void AbilityEffectCellViewV2::SetEffect(const CardEffect& effect) {
  const Look look = LookOf(effect);
  icon->SetSprite(look.icon);
  perTurnMark->object().SetActive(look.perTurn);
  valueLabel->SetText(ValueText(effect));
  titleLabel->color = valueLabel->color = Theme::Get().ColorOf(look.colour);
  titleLabel->SetText(TitleText(effect));
  durationLabel->SetText(DurationText(effect));
}

void AbilityEffectCellView::Bind(Binder& bind) {
  bind("background", background)("effectLabel", effectLabel)("titleLabel", titleLabel);
  bind("durationLabel", durationLabel)("valueLabel", valueLabel);
}

void AbilityEffectCellView::SetEffect(const CardEffect& effect) {
  const bool isPlayers = effect.type == CardEffect::EffectType::ABILITY_PLAYER;
  background->SetSprite(std::string("Game/Detail View/") + (isPlayers ? "player-" : "") + PictureOf(effect));
  effectLabel->SetText(ToUpper(LookOf(effect).perTurn ? Localised::Of("PER_TURN_SUFFIX") : ""));
  titleLabel->SetText(ToUpper(TitleText(effect)));
  durationLabel->SetText(ToUpper(DurationText(effect)));
  valueLabel->SetText(ValueText(effect));
}

void AbilityEffectV2Header::Bind(Binder& bind) { bind("headerText", headerText); }

void AbilityEffectV2Header::SetDisplay(bool negative) {
  headerText->SetText(Localised::Of(negative ? "NEGATIVE EFFECTS" : "POSITIVE EFFECTS"));
  headerText->color = Theme::Get().ColorOf(negative ? ThemeColour("danger") : "good");
}
