#include "battle/engine/records/LeagueRules.h"
#include "engine/data/TemporaryFolder.h"
#include "operator/TestOperator.h"

namespace {

constexpr int64_t day = 24 * 3600 * 1000;

struct CompetitionTest : testing::Test {
  TestOperator test;
  TestPlayer ada{test};
  int played = 0;

  void SetUp() override { GoTo(Channel::League, 0); }
  // To the beginning of a season that is so many after the present one.
  void GoTo(Channel channel, int64_t later) {
    const int64_t length = channel == Channel::League ? 7 * day : 3 * day;
    test.now = (test.now / length + later) * length + 1000;
    ada.Return();
  }
  Json Ask(const std::string& path, const char* method = "GET") {
    return test.Get(method, "leaderboard/" + path, {}, ada.Session());
  }
  void Win(int count, int channel) {
    for (int i = 0; i < count; ++i) ada.BeatRobot("m" + std::to_string(++played), channel);
  }
};

TEST_F(CompetitionTest, EachSeasonBringsAnArticle) {
  const auto news = [&](int64_t since) {
    return test.Get("GET", "customers/communication/" + std::to_string(since), {}, ada.Session());
  };
  const int64_t read = news(0)["maxTimestamp"];
  GoTo(Channel::League, 1);
  const Json first = news(read);
  GoTo(Channel::League, 1);
  const Json second = news(first["maxTimestamp"]);
  EXPECT_NE(first["communication"].back()[2], second["communication"].back()[2]) << "their titles";
  EXPECT_EQ(std::prev(second["communication"].end(), 2).value()[2], "") << "the first one is taken back";
  EXPECT_TRUE(news(second["maxTimestamp"])["communication"].empty());
}

TEST_F(CompetitionTest, ALeagueRunsAndItsRewardIsGivenOnce) {
  const Json start = Ask("status")[0];
  EXPECT_EQ(start["currentTier"]["tier"], 6);
  EXPECT_FALSE(start.contains("unclaimedReward"));
  EXPECT_EQ(FromJson<LeagueRules>(start["rules"]).WhyUnplayable(), "");
  Win(11, 0);
  const Json status = Ask("status")[0];
  EXPECT_EQ(status["currentScore"], 11);
  EXPECT_EQ(status["currentTier"]["tier"], 4);
  EXPECT_EQ(status["nextTier"]["thresholdScore"], 15);
  EXPECT_LT(status["currentRank"], start["currentRank"]);
  const Json board = Ask("current/0");
  EXPECT_EQ(board[status["currentRank"].get<size_t>() - 1]["score"], 11);
  EXPECT_EQ(Ask("current/0?friendsOnly=true").size(), 1u);
  EXPECT_EQ(Ask("claim/0", "PUT"), Json::array());
  for (const int64_t ahead : {500, -500}) {  // for a moment
    GoTo(Channel::League, ahead);
    EXPECT_EQ(Ask("claim/0", "PUT").size(), ahead > 0);
  }
  ada.StartAgainstRobot("late", 0);

  test.now += 3000'000;
  Json later = Ask("current/0");
  GoTo(Channel::League, 1);
  const Json next = Ask("status")[0];
  // The board of the season before stays as it ended.
  const int64_t present = test.host.seasons.At(Channel::League, test.now).number;
  const Json ended = Ask("league/round/" + std::to_string(present - 1));
  EXPECT_TRUE(std::ranges::any_of(ended, [](const Json& row) { return row["score"] == 11; }));
  EXPECT_EQ(
      test.Ask("GET", "leaderboard/league/round/" + std::to_string(present + 1), {}, ada.Session()).status,
      400);
  EXPECT_EQ(next["unclaimedReward"]["tier"], 4);
  EXPECT_EQ(next["battleWon"], 11);
  EXPECT_EQ(next["currentScore"], 5);  // a head start
  const Json claimed = Ask("claim/0", "PUT");
  const Json& packs = claimed[0]["rewardIssued"]["reward"]["pack"];
  EXPECT_EQ(packs.begin().key(), "12");
  EXPECT_EQ(ada.EndMatch("late", {{"won", true}}).status, 200) << "which counts for the season before";
  EXPECT_EQ(Ask("claim/0", "PUT"), Json::array());
  EXPECT_EQ(Ask("status")[0]["battleCount"], 0);

  // The pack is opened once.
  const std::string pack = "store/pack/" + JsonText(packs.begin()->at(0)) + "/";
  const Json rows = test.Get("PUT", pack, {}, ada.Session());
  const int card = std::stoi(rows[0]["cmid"].get<std::string>());
  const int count = test.host.ownership.Cards(ada.customer, card).count;
  EXPECT_GE(count, 1);
  EXPECT_EQ(test.Get("PUT", pack, {}, ada.Session()), rows);
  EXPECT_EQ(test.host.ownership.Cards(ada.customer, card).count, count);
  TestPlayer ben(test);
  EXPECT_EQ(test.Ask("PUT", pack, {}, ben.Session()).status, 400);
  EXPECT_FALSE(ada.Read("pack/" + ada.customer).contains(JsonText(packs.begin()->at(0))));
}

TEST_F(CompetitionTest, TiersLieOnTopOfEachOtherAndLookAsFarAsOneHasCome) {
  const Json tiers = Ask("tiers/0");
  std::set<std::string> pictures;
  for (size_t i = 0; i < tiers.size(); ++i) {
    const std::string last = i > 0 ? std::to_string(tiers[i - 1]["thresholdScore"].get<int>() - 1) : "";
    EXPECT_EQ(tiers[i]["upperThreshold"], last);
    EXPECT_GE(tiers[i]["cardAmount"], 5);
    for (const char* state : {"bg", "bgSelected", "bgCompleted"})
      pictures.insert(test.Ask("GET", "cdn/filekey/" + tiers[i]["assets"][state].get<std::string>()).body);
  }
  EXPECT_EQ(pictures.size(), tiers.size() * 3);
}

TEST_F(CompetitionTest, EqualScoresShareAPlace) {
  TestPlayer ben(test);
  for (TestPlayer* player : {&ada, &ben}) player->BeatRobot("of " + player->customer, 0);
  const Json board = Ask("current/0");
  for (const TestPlayer* player : {&ada, &ben}) {
    const auto row = std::ranges::find_if(
        board, [&](const Json& place) { return JsonText(place["customerId"]) == player->customer; });
    ASSERT_NE(row, board.end());
    EXPECT_EQ((*row)["rank"], Ask("status")[0]["currentRank"]);
  }
}

TEST_F(CompetitionTest, AnEventRestsClaimsAndComesBack) {
  GoTo(Channel::Event, 1);
  Json event = Ask("event/status")[0];
  EXPECT_GT(event["endDate"].get<int64_t>() * 1000, test.now);
  EXPECT_EQ(FromJson<LeagueRules>(event["rules"]).WhyUnplayable(), "");
  Win(10, 2);
  EXPECT_EQ(Ask("event/status")[0]["currentScore"], 100);
  const auto robotsBest = [&] { return Ask("current/2")[0]["score"].get<int64_t>(); };
  const int64_t best = robotsBest();
  test.now += 50 * 60'000;
  EXPECT_GE(robotsBest(), best);

  GoTo(Channel::Event, 0);
  test.now += 2 * day;  // over, and resting
  ada.Return();
  EXPECT_EQ(Ask("event/status")[0]["unclaimedReward"]["thresholdScore"], 100);
  Json reward = Ask("claim/2", "PUT")[0]["rewardIssued"]["reward"];
  EXPECT_EQ(reward["source"], "event");
  EXPECT_EQ(reward["pack"].begin().key(), "12") << "the best one comes first";
  EXPECT_EQ(reward["pack"]["11"].size(), 2u) << "those of the steps before follow";
  event = Ask("event/status")[0];
  EXPECT_GT(event["startDate"], test.now);
  EXPECT_FALSE(event.contains("endDate"));
  GoTo(Channel::Event, 1);
  EXPECT_TRUE(Ask("event/status")[0].contains("rules"));
}

TEST(Seasons, AShorterCalendarLeavesNothingStuck) {
  TemporaryFolder folder;
  auto scoreAfterWin = [&, hours = 0](int64_t length) mutable {
    const int64_t now = 1'700'000'000'000 + ++hours * 3600'000;
    Operator host({.data = folder.path, .now = [now] { return now; }, .seasonLength = length});
    host.Change([&] {
      host.standings.Count("100001", Channel::League, true, 1000, now);
      host.seasonPass.Turn(now);
    });
    return host.standings.StandingOf("100001", Channel::League, now).score;
  };
  EXPECT_EQ(scoreAfterWin(7 * day), 1);
  scoreAfterWin(600'000);
  EXPECT_EQ(scoreAfterWin(7 * day), 2);
  EXPECT_EQ(scoreAfterWin(7 * day), 3);
}

TEST_F(CompetitionTest, SeasonsWaitForTheirClaims) {
  GoTo(Channel::Event, 1);
  Win(5, 2);
  GoTo(Channel::Event, 1);
  Win(2, 2);
  GoTo(Channel::Event, 1);
  Win(1, 2);  // not enough for a reward
  GoTo(Channel::Event, 100);
  const auto claim = [&] {
    const Json claimed = Ask("claim/2", "PUT");
    return claimed.empty() ? "" : claimed[0]["rewardIssued"]["reward"]["pack"].begin().key();
  };
  const std::string second = claim(), first = claim();
  EXPECT_NE(second, "");
  EXPECT_NE(first, "");
  EXPECT_EQ(claim(), "");
}

TEST_F(CompetitionTest, FriendsFollowOneAnother) {
  TestPlayer ben(test);
  const auto ask = [&](TestPlayer& player, const char* method, const std::string& path,
                       const Json& body = {}) {
    return test.Get(method, "friends/" + path, body, player.Session());
  };
  ask(ada, "POST", "following/" + ben.customer, Json::object());
  EXPECT_EQ(ask(ben, "GET", "followers/me")[0]["direction"], true);
  EXPECT_EQ(ben.Read("alert/" + ben.customer).begin()->at("type"), 12);
  ask(ada, "DELETE", "following/" + ben.customer);
  ask(ada, "POST", "following/" + ben.customer, Json::object());
  EXPECT_EQ(ben.Read("alert/" + ben.customer).size(), 1u) << "following again and again floods nobody";
  EXPECT_NE(test.Ask("POST", "friends/following/0" + ada.customer, {}, ada.Session()).status, 200)
      << "herself";
  ask(ben, "POST", "following/" + ada.customer, Json::object());
  EXPECT_EQ(ben.Read("alert/" + ben.customer).begin()->at("read"), true) << "it has been answered";
  EXPECT_EQ(ask(ada, "GET", "followers/me")[0]["mutual"], true);
  const std::string card =
      test.Get("GET", "cards/summary/modifiedAfter/0", {}, ben.Session())["cards"].begin().key();
  EXPECT_EQ(ask(ada, "GET", "cardModelSearch/" + card), Json::array({std::stoll(ben.customer)}));
  EXPECT_EQ(Ask("xp?friendsOnly=true").size(), 2u);
  EXPECT_EQ(Ask("xp").size(), 50u);
  const Json before = ada.Read("following/" + ada.customer);
  test.now += 1000;
  ask(ben, "POST", "blocked/" + ada.customer);
  EXPECT_TRUE(ask(ada, "GET", "followers/me").empty());
  EXPECT_NE(ada.Read("following/" + ada.customer), before) << "the list that she looks at follows";
  EXPECT_NE(test.Ask("POST", "friends/following/" + ben.customer, {}, ada.Session()).status, 200);
  ask(ada, "POST", "following/", {{"nickname", "comettail"}});
  EXPECT_EQ(ask(ada, "GET", "followers/me")[0]["mutual"], true);  // robots are friendly
  EXPECT_EQ(ask(ada, "GET", "suggestions/comet")[0]["nickname"], "CometTail");
}

TEST_F(CompetitionTest, WhoHasLeftMakesPlaceOnTheBoards) {
  TestPlayer ben{test};
  ben.BeatRobot("his", 0);
  const auto boards = [&] {
    std::vector<std::string> found;
    for (const char* board : {"xp", "rating/0", "current/0"})
      if (JsonText(Ask(board)).find(ben.customer) != std::string::npos) found.push_back(board);
    return found;
  };
  EXPECT_EQ(boards().size(), 3u);
  test.Get("DELETE", "identity/account", {}, ben.Login());
  EXPECT_EQ(boards(), std::vector<std::string>());
}

TEST_F(CompetitionTest, ProtectedCopiesCantBeGivenAway) {
  const std::string card =
      test.Get("GET", "cards/summary/modifiedAfter/0", {}, ada.Session())["cards"].begin().key();
  const auto free = [&] { return test.host.ownership.Cards(ada.customer, std::stoi(card)).Free(); };
  const int owned = free();
  ASSERT_GT(owned, 0);
  test.Get("PUT", "album/card/protect/" + card, {}, ada.Session());
  EXPECT_EQ(free(), 0);
  test.Get("PUT", "album/card/unprotect/" + card + "/1", {}, ada.Session());
  EXPECT_EQ(free(), 1);
  EXPECT_EQ(test.Ask("PUT", "album/card/unprotect/" + card + "/99", {}, ada.Session()).status, 400);
}

}  // namespace
