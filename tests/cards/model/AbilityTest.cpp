#include "cards/model/Ability.h"

#include "engine/data/Records.h"

namespace {

using Type = AbilityConditionType;
using Target = AbilityCondition::ConditionTargetType;

Ability Parse(std::string_view text) { return Ability(ParseJson(text)); }

TEST(AbilityCondition, IsStoredAsOneOfTheFewMeasuredTypes) {
  constexpr int none = AbilityCondition::valueNotSent;
  struct Case {
    int type, value;
    std::string_view target;
    int comparison;
    Type storedType;
    int storedValue;
    ConditionOperator storedOperator;
    Target storedTarget;
    std::string_view storedText;
  };
  using enum ConditionOperator;
  const Case cases[] = {
      {28, 3, "", -1, Type::ROUND_SCORE_DIFFERENCE, -3, LESS_THAN_OR_EQUAL_TO, Target::NONE, ""},
      {34, -3, "", -1, Type::ROUND_SCORE_DIFFERENCE, -3, GREATER_THAN_OR_EQUAL_TO, Target::NONE, ""},
      {13, none, "CM_S01", -1, Type::NUM_CARDS_IN_MY_DECK, 1, GREATER_THAN_OR_EQUAL_TO, Target::CARD_MODEL,
       "S01"},
      {11, 4, "OCEANS", 1, Type::NUM_CARDS_IN_MY_DECK, 4, EQUALS, Target::UNDEFINED_COLLECTION, "OCEANS"},
      {38, none, "shark", -1, Type::NUM_CARDS_IN_MY_DECK, 0, LESS_THAN_OR_EQUAL_TO, Target::TAG, "shark"},
      {10, 4, "", -1, Type::UNIQUE_ALBUMS_IN_DECK, 6, GREATER_THAN_OR_EQUAL_TO, Target::NONE, ""},
      {4, 9, "", -1, Type::NUMBER_OF_CARDS_PLAYED_THIS_TURN, 0, GREATER_THAN_OR_EQUAL_TO, Target::NONE, ""},
      {29, none, "COLL_REEF_x", -1, Type::PLAYED_OPPOSITE, 1, EQUALS, Target::COLLECTION, "REEF"},
      {77, none, "what", -1, static_cast<Type>(77), 0, EQUALS, Target::NONE, "what"},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.type);
    const AbilityCondition condition(c.type, c.value, c.target, c.comparison);
    EXPECT_EQ(condition.type, c.storedType);
    EXPECT_EQ(condition.value, c.storedValue);
    EXPECT_EQ(condition.conditionOperator, c.storedOperator);
    EXPECT_EQ(condition.targetType, c.storedTarget);
    EXPECT_EQ(condition.target, c.storedText);
  }
}

TEST(Ability, ReadsConditionsUpToTheFirstGap) {
  const Ability ability = Parse(R"({"condition1": "5", "condition3": 7})");
  ASSERT_EQ(ability.abilityConditions.size(), 1u);
  EXPECT_EQ(ability.abilityConditions[0].type, Type::TURN_SCORE_DIFFERENCE);
}

TEST(Ability, DurationsAreNormalised) {
  using enum AbilityDuration;
  struct Case {
    std::string_view text;
    AbilityDuration duration;
    int turns;
  };
  const Case cases[] = {
      {R"({"duration": 2, "durationValue": 5, "target": 3})", NUMBER_OF_TURNS, 2},
      {R"({"duration": 2, "trigger": 1, "target": 3})", NUMBER_OF_TURNS, 3},
      {R"({"duration": 2, "trigger": 1, "effect": 3})", NUMBER_OF_TURNS, 2},
      {R"({"duration": 3, "target": 1})", UNTIL_RESPONSIBLE_RECYCLED, 0},
      {R"({"duration": 3, "target": 3})", UNTIL_AFFECTED_RECYCLED, 0},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.text);
    EXPECT_EQ(Parse(c.text).abilityDuration, c.duration);
    EXPECT_EQ(Parse(c.text).abilityDurationTurns, c.turns);
  }
}

TEST(Ability, TargetsAndModifierAreReadAlike) {
  const Ability ability =
      Parse(R"({"target": 9, "targetTag": "a,!b", "modTarget": 0, "modTargetAlbum": "SEA"})");
  EXPECT_EQ(ability.abilityTarget.targetType, AbilityTargetType::OPPONENT_HAND);
  EXPECT_TRUE(ability.abilityTarget.random);
  EXPECT_EQ(ability.abilityTarget.targetCount, 1);
  EXPECT_TRUE(ability.abilityTarget.abilityTargetTags->exclude);
  EXPECT_EQ(ability.abilityTarget.abilityTargetTags->values, (std::vector<std::string>{"a", "b"}));
  ASSERT_TRUE(ability.modifierTarget);
  EXPECT_TRUE(ability.modifierTarget->abilityTargetAlbums->Names("SEA"));
  EXPECT_FALSE(Parse("{}").modifierTarget);
}

TEST(Ability, KnowsWhatStaysHiddenUntilTheReveal) {
  EXPECT_TRUE(Parse(R"({"effect": 0, "target": 22})").RevealsAtEndOfTurn());
  EXPECT_FALSE(Parse(R"({"effect": 5, "target": 22})").RevealsAtEndOfTurn());  // a lock shows its target
  EXPECT_FALSE(Parse(R"({"effect": 0, "target": 22, "trigger": 1})").RevealsAtEndOfTurn());
  EXPECT_TRUE(Parse(R"({"target": 3, "condition1": 4})").RevealsAtEndOfTurn());
}

TEST(Ability, SurvivesWritingAndReading) {
  const Json written =
      ToJson(Parse(R"({"target": 5, "modTarget": 14, "condition1": 28, "conditionValue1": 3})"));
  EXPECT_EQ(ToJson(FromJson<Ability>(written)), written);
}

}  // namespace
