#include "engine/data/Records.h"
#include "operator/TestOperator.h"

namespace {

struct BattlesTest : testing::Test {
  TestOperator test;
  TestPlayer ada{test}, ben{test};

  static int CodeOf(const Response& response) {
    return response.status == 200 ? 0 : ParseJson(response.body)["error"]["code"].get<int>();
  }
  Json Start(TestPlayer& player, const std::string& id, const std::string& opponent, const char* side,
             int channel = 0) {
    return test.Get("POST", "battle/start/" + id,
                    {{"ratingEloOpponentId", opponent},
                     {"channel", channel},
                     {"pavix", side},
                     {"friend", false},
                     {"deck", Json::array()}},
                    player.Session());
  }
  Response End(TestPlayer& player, const std::string& id, bool won, bool conceded = false) {
    return test.Ask("POST", "battle/end/" + id, {{"won", won}, {"conceded", conceded}}, player.Session());
  }
  int64_t Coins(TestPlayer& player) { return test.host.customers.Balance(player.customer, "0"); }
};

TEST_F(BattlesTest, BothReportAndEachIsPaidOnce) {
  const Json prospects = Start(ada, "g1", ben.customer, "host");
  EXPECT_EQ(prospects["score"]["diff"]["win"], 1);
  Start(ben, "g1", ada.customer, "guest");
  const int64_t before = Coins(ada);
  const Response first = End(ada, "g1", true);
  EXPECT_EQ(first.status, 200);
  EXPECT_EQ(End(ada, "g1", true).body, first.body);  // the first answer was lost
  EXPECT_EQ(End(ada, "g1", false).body, first.body);
  const Json won = ParseJson(first.body);
  EXPECT_EQ(Coins(ada), before + won["rewards"]["currency"]["0"].get<int64_t>());
  EXPECT_EQ(won["ratingElo"], Json({{"old", 1000}, {"new", 1016}, {"diff", 16}}));
  EXPECT_EQ(won["score"]["new"], 1);

  EXPECT_EQ(CodeOf(End(ben, "g1", true)), 345);  // the game reports again, as a loss
  const Json lost = ParseJson(End(ben, "g1", false).body);
  EXPECT_LT(lost["ratingElo"]["diff"], 0);
  EXPECT_EQ(test.Get("GET", "battle/status/g1", {}, ben.Session())["hostWon"], true);
  EXPECT_EQ(CodeOf(test.Ask("POST", "battle/start/g1", {{"pavix", "host"}}, ada.Session())), 508);

  Start(ada, "g2", ben.customer, "host");
  Start(ben, "g2", ada.customer, "guest");
  EXPECT_EQ(CodeOf(End(ben, "g2", true, true)), 0);  // whoever concedes has lost
  EXPECT_EQ(CodeOf(End(ada, "g2", false)), 346);
  EXPECT_EQ(test.Get("GET", "battle/multiplayer/summary/me/0", {}, ben.Session())["player"]["total"], 2);
}

TEST_F(BattlesTest, OnlyTheirPlayersCanAskAndVoidThem) {
  TestPlayer stranger(test);
  Start(ada, "g1", ben.customer, "host");
  EXPECT_EQ(test.Ask("GET", "battle/status/g1", {}, stranger.Session()).status, 404);
  EXPECT_EQ(test.Ask("POST", "battle/abort/g1", {{"reason", "minusEnergy"}}, stranger.Session()).status, 404);
  EXPECT_EQ(End(stranger, "g1", true).status, 404);
  EXPECT_EQ(End(ben, "g1", true).status, 404);  // hasn't started it

  test.Get("POST", "battle/abort/g1", {{"reason", "minusEnergy"}}, ada.Session());
  EXPECT_EQ(test.Get("GET", "battle/status/g1", {}, ben.Session())["status"], "VOID");
  const int64_t before = Coins(ada);
  EXPECT_EQ(End(ada, "g1", true).status, 200);
  EXPECT_EQ(Coins(ada), before);

  Start(ada, "g2", ben.customer, "host");
  End(ada, "g2", true);
  const Response refused = test.Ask("POST", "battle/abort/g2", Json::object(), ben.Session());
  EXPECT_EQ(CodeOf(refused), 335);
}

TEST_F(BattlesTest, ADayBringsOnlySoMuch) {
  const int64_t before = Coins(ada);
  Json last;
  for (int i = 0; i < 30; ++i) {
    const std::string id = "bot" + std::to_string(i);
    Start(ada, id, "1001", "host", 1);
    last = ParseJson(End(ada, id, true).body);
  }
  EXPECT_EQ(Coins(ada), before + 600);
  EXPECT_EQ(last["rewards"]["currency"]["0"], 0);
  EXPECT_EQ(last["cap"]["xp"], 500);
  EXPECT_EQ(last["streak"], 30);
  EXPECT_EQ(last["xp_total"], 500);
  EXPECT_EQ(ada.Read("cust_profiles/" + ada.customer + "/rank"), "Explorer");
  test.now = last["cap"]["periodEndEpoch"].get<int64_t>() * 1000;
  ada.Return();
  Start(ada, "tomorrow", "1001", "host", 1);
  EXPECT_EQ(ParseJson(End(ada, "tomorrow", true).body)["xp"], 25);
}

TEST_F(BattlesTest, ARobotBringsADeckOfTheStrengthAsked) {
  for (const int strength : {250, 400, 700}) {
    const Json robot =
        test.Get("GET", "battle/multiplayer/bot/rating/300/1200/" + std::to_string(strength * 10) + "/300",
                 {}, ada.Session());
    const auto deck = FromJson<std::vector<std::string>>(robot["deck"]);
    EXPECT_EQ(std::set(deck.begin(), deck.end()).size(), 18u);
    EXPECT_NEAR(static_cast<double>(test.host.robots.StrengthOf(deck)), strength, 10);
    EXPECT_TRUE(robot.contains("ghost"));  // events take nobody else
    EXPECT_EQ(test.Get("GET", "customers/" + JsonText(robot["customerId"]) + "/summary", {},
                       ada.Session())["nickname"],
              robot["nickname"]);
  }
}

TEST_F(BattlesTest, AdvertsPayAFewTimesADay) {
  const auto watch = [&] { return test.Ask("POST", "pavixChannel/watched/10", {}, ada.Session()).status; };
  const int64_t before = test.host.customers.Balance(ada.customer, "4000");
  for (int i = 0; i < 5; ++i) EXPECT_EQ(watch(), 200);
  EXPECT_EQ(watch(), 400);
  EXPECT_EQ(test.host.customers.Balance(ada.customer, "4000"), before + 25);
  EXPECT_EQ(
      test.Get("GET", "pavixChannel/status/10", {}, ada.Session())["limit"]["currency"]["4000"]["current"],
      25);
  EXPECT_EQ(test.Ask("POST", "pavixChannel/watched/11", {}, ada.Session()).status, 400) << "no such channel";
}

}  // namespace
