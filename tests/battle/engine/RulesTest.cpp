#include <gmock/gmock.h>

#include "tests/battle/engine/TestBattle.h"

namespace {

// B has the ability and is played in the middle, between A and C.
TEST(BattleRules, AbilitiesActOnTheirTargets) {
  struct Case {
    std::string effect;
    std::string changes;  // when the turn is scored
  };
  const Case cases[] = {
      // Effects.
      {R"("value": 5, "target": "THIS_CARD")", "B+5"},
      {R"("value": -50, "target": "THIS_CARD")", "B-10"},
      {R"("effect": "ENERGY", "value": 2, "target": "PLAYER_DECK")", "F$+2"},
      {R"("effect": "POWER_TURN", "value": 3, "duration": "THIS_TURN")", "me:ppt+3"},
      {R"("effect": "ENERGY_TURN", "value": -2, "duration": "UNTIL_GAME_END", "target": "OPPONENT")",
       "they:ept-2"},
      {R"("effect": "LOCK", "target": "OPPONENT_HAND", "targetCount": 2)", "W:lock V:lock"},
      {R"("effect": "BURN", "value": 4, "target": "OPPOSITE_CARD")", "Y:burn"},
      {R"("effect": "POWER", "value": 4, "target": "PLAYER")", ""},

      // Places.
      {R"("value": 1, "target": "PLAYER_HAND")", "A+1 B+1 C+1 D+1 E+1"},
      {R"("value": 1, "target": "PLAYER_ALL_CARDS", "excludeSelf": 1)", "A+1 C+1 D+1 E+1 F+1"},
      {R"("value": 1, "target": "ADJACENT_CARDS")", "A+1 C+1"},
      {R"("value": -3, "target": "OPPOSITE_CARD")", "Y-3"},
      {R"("value": -3, "target": "OPPONENT_IN_PLAY")", "Z-3 Y-3 X-3"},
      {R"("value": 1, "target": "BOTH_DECKS")", "F+1 U+1"},
      {R"("effect": "POWER_TURN", "value": 2, "target": "BOTH")", "me:ppt+2 they:ppt+2"},

      // Criteria.
      {R"("value": 1, "target": "BOTH_ALL_CARDS", "targetAlbum": "SEA,SPA")", "A+1 B+1 D+1 E+1 Z+1 Y+1"},
      {R"("value": 1, "target": "PLAYER_ALL_CARDS", "targetAlbum": "!SEA")", "B+1 C+1 E+1 F+1"},
      {R"("value": 1, "target": "BOTH_ALL_CARDS", "targetTag": "Fish")", "A+1 Z+1"},
      {R"("value": 1, "target": "PLAYER_HAND", "targetCondition": "MINIMUM_POWER", "targetValue": 20)",
       "D+1"},
      {R"("value": 1, "target": "PLAYER_HAND", "targetCondition": "CARD_SLOT", "targetValue": 2)", "C+1"},
      {R"("value": 1, "target": "PLAYER_HAND", "targetRarityType": "MINIMUM_RARITY", "targetRarityTier": 1)",
       "B+1"},
      {R"("value": 1, "target": "PLAYER_HAND", "targetAbilityType": "POWER")", "B+1"},
      {R"("value": 1, "target": "PLAYER_HAND", "targetAbilityType": "NONSENSE")", ""},
      {R"("value": 1, "target": "PLAYER_ALL_CARDS", "targetCount": 2)", "A+1 B+1"},
      {R"("effect": "ENERGY", "value": -1, "target": "PLAYER_HAND", "targetCount": 2)",
       "A$-1 C$-1"},  // as shown
      {R"("value": 1, "target": 999)", ""},

      // Counted.
      {R"("value": 2, "target": "THIS_CARD", "modTarget": "BOTH_IN_PLAY", "modTargetTag": "Fish")", "B+4"},
      {R"("value": 2, "target": "THIS_CARD", "modTarget": "PLAYER_HAND", "modTargetCount": 3)", "B+6"},
      {R"("value": 2, "target": "THIS_CARD", "modTarget": "PLAYER_HAND", "modTargetTag": "Bird")", ""},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.effect);
    EXPECT_EQ(TestBattle().Ability("B", c.effect).Play("ABC"), c.changes);
  }
}

TEST(BattleRules, ConditionsDecideWhetherAnAbilityActs) {
  struct Case {
    std::string condition;
    bool isMet;
    int turn = 0;
  };
  const Case cases[] = {
      {R"("condition1": "PLAYED_IN_SLOT", "conditionValue1": 1)", true},
      {R"("condition1": "PLAYED_IN_SLOT", "conditionValue1": 2)", false},
      {R"("condition1": "PLAYED_NEXT_TO", "conditionTarget1": "TAG_Fish")", true},
      {R"("condition1": "PLAYED_NEXT_TO", "conditionTarget1": "ALB_SPA")", false},
      {R"("condition1": "PLAYED_OPPOSITE", "conditionTarget1": "Y")", true},
      {R"("condition1": "PLAYED_OPPOSITE", "conditionTarget1": "Z")", false},
      {R"("condition1": "COMBO")", true},
      {R"("condition1": "NUMBER_OF_CARDS_PLAYED_THIS_TURN", "conditionValue1": 2)", false},
      {R"("condition1": "CURRENT_ROUND_TURN", "conditionValue1": 1)", true},
      {R"("condition1": "CURRENT_ROUND_TURN", "conditionValue1": 1)", false, 1},
      {R"("condition1": "ON_LAST_ROUND_TURN")", true, 2},
      {R"("condition1": "NUM_CARDS_IN_MY_DECK", "conditionValue1": 2, "conditionTarget1": "SEA")", true},
      {R"("condition1": "NUM_CARDS_IN_MY_DECK", "conditionValue1": 2, "conditionTarget1": "SEA1")", true},
      {R"("condition1": "MAX_CARDS_IN_MY_DECK", "conditionValue1": 9, "conditionTarget1": "NOWHERE")", false},
      {R"("condition1": "MAX_CARDS_IN_MY_DECK", "conditionValue1": 9, "conditionTarget1": "RAR_NONSENSE")",
       false},
      {R"("condition1": "MY_CARDS_PLAYED_BEFORE", "conditionTarget1": "CM_B")", false},
      {R"("condition1": "MY_CARDS_PLAYED_BEFORE", "conditionTarget1": "CM_B")", true, 2},
      {R"("condition1": "OPPONENT_CARDS_PLAYED_BEFORE", "conditionTarget1": "CM_Y")", true, 1},
      {R"("condition1": "ARENA_BOOST", "conditionValue1": 0)", false},
      {R"("condition1": "ROUND_SCORE_DIFFERENCE", "conditionValue1": 0, "conditionOperator1": 1)", true},
      {R"("condition1": 77, "conditionValue1": 1, "conditionOperator1": 3)", true},
      {R"("condition1": "TURNS_LOST", "conditionValue1": 0, "condition2": "CURRENT_ROUND_TURN", "conditionValue2": 3)",
       true, 2},  // the first one was drawn
      {R"("condition1": "CURRENT_ROUND", "conditionValue1": 2, "condition2": "ROUNDS_WON", "conditionValue2": 1)",
       false},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.condition);
    TestBattle battle;
    battle.Ability("B", R"("value": 7, "target": "THIS_CARD", "duration": "THIS_TURN", )" + c.condition);
    for (int turn = 0; turn < c.turn; turn++) battle.Play(turn == 0 ? "ABC" : "DEF");
    EXPECT_EQ(battle.Play("ABC"), c.isMet ? "B+7" : "");
  }
}

TEST(BattleRules, EffectsLastAsLongAsTheySay) {
  struct Case {
    std::string effect;
    std::vector<std::string> turns;  // the changes at each scoring
  };
  const Case cases[] = {
      {R"("value": 5, "target": "PLAYER_DECK", "duration": "THIS_TURN")", {"F+5", "", ""}},
      {R"("value": 5, "target": "PLAYER_DECK", "duration": "NEXT_TURN")", {"F+5", "F+5", ""}},
      {R"("value": 5, "target": "PLAYER_DECK", "duration": "UNTIL_AFFECTED_RECYCLED")", {"F+5", "F+5", ""}},
      {R"("value": 5, "target": "PLAYER_DECK", "duration": "UNTIL_ROUND_END")", {"F+5", "F+5", "F+5", ""}},
      {R"("value": 5, "target": "PLAYER_DECK", "duration": "UNTIL_RESPONSIBLE_RECYCLED")", {"F+5", ""}},
      {R"("effect": "POWER_TURN", "value": 5, "duration": "UNTIL_ROUND_END")",
       {"me:ppt+5", "me:ppt+5", "me:ppt+5", ""}},
      {R"("trigger": "ON_DRAW", "effect": "POWER_TURN", "value": 5, "duration": "UNTIL_RESPONSIBLE_RECYCLED")",
       {"me:ppt+5", "me:ppt+5"}},  // B is drawn again at once
      {R"("effect": "ENERGY_TURN", "value": 5, "duration": "NEXT_TURN")", {"me:ept+5", "me:ept+5", ""}},
      {R"("trigger": "ON_RECYCLE", "value": 5, "target": "PLAYER_HAND", "duration": "THIS_TURN")",
       {"", "D+5 E+5", ""}},
      {R"("trigger": "ON_RECYCLE", "value": 5, "target": "PLAYER_ALL_CARDS", "targetCondition": "MIN_TIMES_PLAYED", "targetValue": 1)",
       {"", "A+5 B+5 C+5"}},
      {R"("trigger": "ON_RECYCLE", "effect": "POWER_TURN", "value": 5, "duration": "THIS_TURN")",
       {"", "me:ppt+5", ""}},
      // B hasn't been played before when it returns for the first time.
      {R"("trigger": "ON_RECYCLE", "value": 5, "target": "PLAYER_HAND", "condition1": "MY_CARDS_PLAYED_BEFORE",
          "conditionTarget1": "CM_B")",
       {"", "", ""}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.effect);
    TestBattle battle;
    battle.Ability("B", c.effect);
    std::vector<std::string> turns;
    for (size_t turn = 0; turn < c.turns.size(); turn++)
      turns.push_back(battle.Play(turn == 0 ? "ABC" : "F"));
    EXPECT_EQ(turns, c.turns);
  }
}

TEST(BattleRules, CardsDoWhatTheySay) {
  const TestCatalogue content = TestCatalogue::FromContent();
  const auto giveB = [&](TestBattle& battle, const std::string& card) {
    battle.Card("B").abilities = content.GetCardModelWithCode(card)->abilities;
    battle.Card("B").tags = {"Fish"};
  };
  const struct {
    std::string card;
    int turn, turnsPerRound;
    std::string changes;
  } cases[] = {
      // Before the last turn of a round.
      {"QUARTZ", 1, 2, "B+8"},
      {"QUARTZ", 2, 2, ""},
      {"QUARTZ", 4, 5, "B+8"},
      {"QUARTZ", 4, 3, ""},
      // On the last turn, also when a tie has put it off.
      {"SUPERNOVA", 2, 3, ""},
      {"SUPERNOVA", 3, 3, "B+50"},
      {"SUPERNOVA", 4, 3, "B+50"},
      {"GIANTGROUNDSLOTH", 4, 3, "B+30"},
      // For each other Fish.
      {"MOSASAUR", 1, 3, "B+10"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(fmt::format("{} on turn {} of {}", c.card, c.turn, c.turnsPerRound));
    TestBattle battle;
    giveB(battle, c.card);
    battle.rules.numberOfTurns = c.turnsPerRound;
    battle.opponentPlays = "7";  // nothing
    battle.Begin();
    battle.match->aiOpponent.handAnalyzer.isDebugAFKBotMode = true;
    for (int turn = 1; turn < c.turn; turn++) battle.Play("");
    EXPECT_EQ(battle.Play("ABC"), c.changes);
  }

  TestBattle onFire;
  giveB(onFire, "NIAGARAFALLS");
  onFire.Ability("A", R"("trigger": "ON_RECYCLE", "effect": "BURN", "value": 1,
                         "target": "OPPONENT_ALL_CARDS", "targetCard": "Y")");
  onFire.Play("A");
  EXPECT_EQ(onFire.Play("B"), "Y-10 Y:burn") << "the others don't burn";
}

TEST(BattleRules, CardsPlayedBeforeAreTheCardsThemselves) {
  for (int id = 1; id <= 20; id++) {  // each with its own chances
    TestBattle battle;
    battle.Card("B").id = id;
    battle.Card("B").SetAbilityString(TestCatalogue::AbilityText(ParseJson(R"([
        {"value": 1, "target": "PLAYER_PLAYED", "excludeSelf": 1, "targetRandom": 1, "targetCount": 1},
        {"value": 1, "target": "PLAYER_PLAYED", "excludeSelf": 1, "targetRandom": 1, "targetCount": 1}])")));
    EXPECT_EQ(battle.Play("ABC"), "");
    EXPECT_EQ(battle.Play("AB"), "A+1 C+1");
  }
}

TEST(BattleRules, ARevealedRandomChoiceStays) {
  for (int id = 1; id <= 20; id++) {
    TestBattle battle;
    battle.Card("B").id = id;
    battle.Card("B").SetAbilityString(TestCatalogue::AbilityText(ParseJson(R"([
        {"value": 1, "target": "PLAYER_HAND", "targetRandom": 1, "targetCount": 1},
        {"value": 50, "target": "PLAYER_HAND", "targetRandom": 1, "targetCount": 1, "randomReveal": 1}])")));
    battle.Begin();
    battle.Place("B", 1);
    const std::string revealed = battle.Changes();
    EXPECT_EQ(battle.targetingLines, 1);
    EXPECT_THAT(battle.Play(""), testing::HasSubstr(revealed));
    EXPECT_EQ(battle.targetingLines, 2) << "the hidden one alone is news";
  }
}

}  // namespace
