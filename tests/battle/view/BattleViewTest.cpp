#include "battle/view/AbilityScroller.h"
#include "battle/view/ScorePath.h"
#include "tests/battle/engine/TestBattle.h"

namespace {

TEST(EffectList, OneLineForEachSourceKindAndDuration) {
  struct Effect {
    const char *from, *kind;
    int value, turns;
  };
  const struct {
    std::vector<Effect> effects;
    std::string lines;  // the good ones first
  } cases[] = {
      {{{"A", "power", 1, 2}, {"A", "power", 1, 2}}, "+2"},
      {{{"A", "power", 1, 2}, {"A", "power", 1, 1}}, "+1 +1"},
      {{{"A", "power", 1, 2}, {"B", "power", 1, 2}}, "+1 +1"},
      {{{"A", "power", 3, 2}, {"A", "power", -1, 2}}, "+2"},
      {{{"A", "power", -3, 2}, {"B", "power", 4, 2}, {"A", "power", 1, 2}}, "+4 bad-2"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.lines);
    TestBattle battle;
    battle.Begin();
    std::list<Ability> abilities;
    std::list<AbilityEffect> effects;
    std::vector<const AbilityEffect*> list;
    for (const Effect& effect : c.effects) {
      Ability& ability = abilities.emplace_back();
      ability.abilityEffect = AbilityEffectEnum::POWER;
      ability.abilityDuration = AbilityDuration::NUMBER_OF_TURNS;
      AbilityEffect& made = effects.emplace_back(battle.Mine(effect.from), ability, effect.value);
      made.durationRemainingTurns = effect.turns;
      list.push_back(&made);
    }
    std::string lines;
    for (const CardEffect& line : CardEffect::Consolidate(list, CardEffect::EffectType::ABILITY))
      lines += fmt::format("{}{}{:+}", lines.empty() ? "" : " ", line.isDebuff ? "bad" : "", line.value);
    EXPECT_EQ(lines, c.lines);
  }
}

TEST(EffectList, AddsUpToThePowerAlsoWithWhatHiddenCardsDid) {
  TestBattle battle;
  battle.Begin();
  Ability ability;
  ability.abilityTrigger = AbilityTrigger::START_OF_TURN;
  ability.abilityEffect = AbilityEffectEnum::POWER;
  GameCard& card = battle.Theirs("Z");
  card.effects.emplace_back(battle.Theirs("Y"), ability, 5);
  const CardEffect::List list = CardEffect::OfCard(card);
  ASSERT_EQ(list.size(), 1u);
  EXPECT_EQ(card.cardModel->power + list.front().value, card.GetCurrentPower());
}

TEST(ScorePath, EveryLeadHasItsPlace) {
  EXPECT_FLOAT_EQ(ScorePath::PlaceOf(0), 0.5f);
  EXPECT_FLOAT_EQ(ScorePath::PlaceOf(250), 0.76f);
  EXPECT_FLOAT_EQ(ScorePath::PlaceOf(-2000), 0);
  EXPECT_FLOAT_EQ(ScorePath::PlaceOf(5000), 1);
  for (int lead = -1000; lead < 1000; lead += 10) {
    EXPECT_LT(ScorePath::PlaceOf(lead), ScorePath::PlaceOf(lead + 10));
    EXPECT_NEAR(ScorePath::PlaceOf(lead), 1 - ScorePath::PlaceOf(-lead), 1e-6);
  }
}

}  // namespace
