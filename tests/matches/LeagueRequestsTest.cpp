#include "matches/leagues/LeagueRequests.h"

#include "account/TestGame.h"
#include "battle/engine/records/GameStaticData.h"
#include "battle/requests/BattleRequests.h"
#include "matches/leagues/LeaderboardRequests.h"

namespace {

struct LeagueRequestsTest : testing::Test {
  TestHost host;
  TemporaryFolder folder;
  TestGame game{host, folder.path};

  LeagueRequestsTest() { game.SignInAsGuest(); }
  template <class Endpoint, class... Arguments>
  std::shared_ptr<const Endpoint> Ask(const Arguments&... arguments) {
    const auto sent = Send<Endpoint>(arguments...);
    EXPECT_TRUE(game.Until([&] { return sent.Ready(); }));
    EXPECT_TRUE(sent.Value()->succeeded);
    return sent.Value();
  }
  void WinAMatch() {
    GameStaticData::gameConfig = std::make_shared<GameConfig>();
    const auto bot = Ask<BattleBotRequest>(int64_t{1000}, int64_t{100}, 3000, 0);
    Ask<BattleStartRequest>(BattleStartRequest::Match{.gameID = "a match",
                                                      .host = true,
                                                      .ai = true,
                                                      .oppCustId = bot->answer.customerId,
                                                      .deckUsed = {1101}});
    Ask<BattleEndRequest>(BattleEndRequest::Report{.gameID = "a match", .host = true, .won = true},
                          GameOutcome());
    GameStaticData::ClearData();
  }
};

TEST_F(LeagueRequestsTest, ASeasonIsPlayedEndsAndPaysOnce) {
  WinAMatch();
  const LeagueStatusDetail season = Ask<LeagueStatusRequest>()->answer.at(0);
  EXPECT_EQ(game.Player().currentScore, 1);
  EXPECT_EQ(game.Player().Get<LeagueProgress>().nextTier->tier, 5);
  EXPECT_FALSE(game.Player().leagueRewardToClaim);
  EXPECT_EQ(game.services.preferences.GetText(game.Player().custId + "_leagueEndDate"),
            std::to_string(season.endDate));

  const auto tiers = Ask<LeagueTiersRequest>(season.Channel())->answer;
  EXPECT_EQ(tiers.front().shieldThreshold, 0);
  EXPECT_EQ(tiers.back().shieldThreshold, 5);
  EXPECT_TRUE(season.IsIn(tiers.back()));
  const auto friends = Ask<LeagueCurrentRequest>(true, season.Channel())->answer;
  ASSERT_EQ(friends.size(), 1);
  EXPECT_EQ(std::to_string(friends[0].customerId), game.Player().custId);
  EXPECT_GT(Ask<LeagueCurrentRequest>(false, season.Channel())->answer.size(), 1);

  host.now = season.endDate * 1000 + 1000;
  EXPECT_TRUE(Ask<LeagueStatusRequest>()->answer.at(0).unclaimedReward);
  EXPECT_TRUE(game.Player().leagueRewardToClaim);
  EXPECT_EQ(Ask<LeagueClaimRequest>(season.Channel())->answer.at(0).rewardIssued.reward.pack.size(), 1);
  EXPECT_TRUE(Ask<LeagueClaimRequest>(season.Channel())->answer.empty());
  Ask<LeagueStatusRequest>();
  EXPECT_FALSE(game.Player().leagueRewardToClaim);
  const LeagueHistoryDetail before = Ask<LeagueHistoryRequest>(true)->answer;
  EXPECT_EQ(before.endDate, season.endDate);
  ASSERT_EQ(before.leaderboard.size(), 1);
  EXPECT_EQ(before.leaderboard[0].score, 1);
}

TEST_F(LeagueRequestsTest, WhatNoScreenAsksIsAnswered) {
  WinAMatch();
  const int64_t me = std::stoll(game.Player().custId);
  EXPECT_EQ(Ask<GetRatingLeaderboardRequest>(true)->answer.at(0).customerId, me);
  EXPECT_GT(Ask<GetRatingLeaderboardRequest>(false)->answer.at(0).rating, 0);
  EXPECT_EQ(Ask<GetBattleRoundLeaderboardRequest>("league", 0, false)->answer.at(0).rank, 1);
  const auto bot = Ask<BattleBotRequest>(int64_t{1000}, int64_t{100}, 3000, 0);
  EXPECT_EQ(Ask<BotBattleStartRequest>("first", bot->answer.customerId)->answer.game_id, "first");
  const auto alone = Send<MultiplayerBattleStartRequest>("second", true);
  ASSERT_TRUE(game.Until([&] { return alone.Ready(); }));
  EXPECT_GE(alone.Value()->error.responseCode, 400) << "without a room";
}

}  // namespace
