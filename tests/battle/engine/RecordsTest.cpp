#include "battle/engine/records/GameStaticData.h"
#include "tests/battle/engine/TestCatalogue.h"

namespace {

TEST(LeagueRules, RuleAbilitiesComeFromTheirMap) {
  const auto rules =
      FromJson<LeagueRules>(ParseJson(R"({"turnsPerRound": 4, "numberOfTurns": 9, "score_win_max": 12,
      "abilities": [{"abilityValue": 7}], "ability": {"2": {"value": 2}, "0": {"value": 0}, "1": {"value": 1}}})"));
  EXPECT_EQ(rules.numberOfTurns, 4);
  EXPECT_EQ(rules.scoreWin, 12);
  ASSERT_EQ(rules.abilities.size(), 3u);  // in the order of the text
  EXPECT_EQ(rules.abilities[0].abilityValue, 2);
  EXPECT_EQ(rules.abilities[2].abilityValue, 1);
  EXPECT_EQ(ToJson(FromJson<LeagueRules>(ToJson(rules))), ToJson(rules));
}

TEST(LeagueRules, UnplayableOnesAreNamed) {
  const auto problem = [](const char* text) {
    return FromJson<LeagueRules>(ParseJson(text)).WhyUnplayable();
  };
  EXPECT_EQ(problem("{}"), "");
  EXPECT_EQ(problem(R"({"numberOfRounds": 0})"), "numberOfRounds");
  EXPECT_EQ(problem(R"({"turnsPerRound": -1})"), "turnsPerRound");
  EXPECT_EQ(problem(R"({"startingEnergy": 2000000000})"), "startingEnergy");
  EXPECT_EQ(problem(R"({"ability": {"0": {"value": 2000000000}}})"), "ability value");
  EXPECT_EQ(problem(R"({"energyPerTurn": 0, "startingEnergy": 80})"), "energyPerTurn");
  EXPECT_EQ(problem(R"({"energyCap": 5})"), "energyCap") << "both hands may be full of dearer cards";
  EXPECT_EQ(problem(R"({"turnDuration": 1})"), "turnDuration");
  EXPECT_EQ(problem(R"({"energyPerTurn": 1, "energyCap": 9, "turnDuration": 0})"), "");
  for (const auto& card : TestCatalogue::FromContent().cards)
    EXPECT_LE(card->energy, LeagueRules::dearestCard) << card->code;
}

TEST(MultiplayerConfig, IsPlayableWithoutItsNode) {
  const MultiplayerConfig config;
  EXPECT_EQ(config.gameTTL, 15000);
  EXPECT_EQ(config.HeartbeatTimeout(), 15);
  EXPECT_EQ(config.gameSceneName, "GameScene");
}

TEST(MatchmakingThresholds, GrowBetweenTheirEnds) {
  const MatchmakingThresholds curve{1000, 2000, 50, 151};
  EXPECT_EQ(curve.ValueFor(900), 50);
  EXPECT_EQ(curve.ValueFor(1500), 100);  // a half goes to the even neighbour
  EXPECT_EQ(curve.ValueFor(2500), 151);
  EXPECT_EQ(MatchmakingThresholds().ValueFor(0), 0);
}

TEST(PlayerData, MergesWhatTheRoomReports) {
  PlayerData data;
  const auto receive = [&](const char* text) { Populate(data, ParseJson(text)); };
  receive(
      R"({"turnData": {"0-0": {"cards": {"A": 2, "B": 1}}}, "gameState": {"ready": true}, "roundOrder": [{"SEA": 10}]})");
  receive(R"({"turnData": {"0-1": {"ready": true}}, "heartbeat": true})");
  receive(R"({"turnData": {"0-0": {"complete": true, "cards": {"B": 11}, "summary": {"myScore": 5}}}})");
  receive(R"({"gameState": {"gameComplete": true}, "roundOrder": [{"SPA": 10}]})");
  const TurnObject& turn = data.turnData.at("0-0");
  EXPECT_EQ(turn.cards.at("A"), 2);
  EXPECT_EQ(turn.cards.at("B"), 11);
  EXPECT_TRUE(turn.complete);
  EXPECT_FALSE(turn.summary.IsWritten());
  EXPECT_TRUE(data.turnData.at("0-1").ready);
  EXPECT_TRUE(data.gameState.ready && data.gameState.gameComplete);
  ASSERT_EQ(data.roundOrder.size(), 1u);
  EXPECT_TRUE(data.roundOrder[0].contains("SPA"));
}

}  // namespace
