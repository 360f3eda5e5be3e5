#include "app/LocalisationManager.h"
#include "app/TimerFormatting.h"
#include "collection/PlayerWorld.h"
#include "progression/levels/XPLevelRanksHelper.h"
#include "progression/season/BattlePass.h"
#include "progression/tasks/TasksManager.h"

namespace {

struct ProgressTest : testing::Test, PlayerWorld {};

TEST_F(ProgressTest, LevelsKnowTheirRanks) {
  using Ranks = XPLevelRanksHelper;
  player->custProfile.rank = "Master";
  EXPECT_EQ(Ranks::GetRankForLevel(3), "Master") << "as long as there is no table";
  EXPECT_EQ(Ranks::GetRWRankForLevel(3).level, 0);
  const auto loaded = Ranks::Load(*player);
  WaitUntil([&] { return loaded.Ready(); });

  struct Case {
    int level;
    const char* rank;
    bool isFirst, isLast;
    int index;
  };
  const Case cases[] = {{1, "Rookie", true, false, 1},    {3, "Rookie", false, true, 3},
                        {4, "Scout", true, false, 1},     {6, "Scout", false, false, 3},
                        {80, "Master", false, false, 11}, {99, "Master", false, false, 30}};
  for (const Case& one : cases) {
    EXPECT_EQ(Ranks::GetRankForLevel(one.level), one.rank) << one.level;
    EXPECT_EQ(Ranks::IsFirstLevelInRank(one.level), one.isFirst) << one.level;
    EXPECT_EQ(Ranks::IsLastLevelInRank(one.level), one.isLast) << one.level;
    EXPECT_EQ(Ranks::FindIndexInRank(one.level), one.index) << one.level;
  }
  EXPECT_TRUE(Ranks::IsFinalLevel(80));
  EXPECT_EQ(Ranks::GetRWRankForLevel(8).rankIndex, 2);
  EXPECT_EQ(Ranks::GetRWRankForLevel(0).level, 0);
}

TEST_F(ProgressTest, ANewRankCountsOnce) {
  auto& tasks = player->Get<TasksManager>();
  const auto loaded = tasks.GetNewQuests();
  WaitUntil([&] { return loaded.Ready(); });
  host.Change([&] { host.customers.GainXp(player->custId, 500, host.Now()); });
  for (const char* rank : {"Rookie", "Scout", "Scout"}) {
    player->custProfile.rank = rank;
    XPLevelRanksHelper::ReportNewRank();
    Wait(1);
  }
  const auto achievements = tasks.GetAchievements();
  WaitUntil([&] { return achievements.Ready(); });
  EXPECT_EQ(std::ranges::find(tasks.achievements, "RANKS", &TQAchievementTask::code)->progress, 1);
}

TEST_F(ProgressTest, ASeasonSaysWhatCanBeClaimed) {
  host.Change([&] { host.customers.Pay(player->custId, "4010", 100); });
  const auto status = Send<BattlePassStatusRequest>();
  WaitUntil([&] { return status.Ready(); });
  TQBattlePass season = player->Get<TQBattlePass>();
  EXPECT_TRUE(season.IsActive());
  EXPECT_EQ(season.ClaimableCount(), 2) << "the free ones";
  EXPECT_FALSE(season.name.empty());
  EXPECT_FALSE(season.rewards[0].img.empty());
  EXPECT_EQ(player->battlePassPoints, 100);
  season.is_premium_player = true;
  EXPECT_EQ(season.ClaimableCount(), 4);
  season.is_premium_player = false;
  season.status = "closed";
  EXPECT_EQ(season.ClaimableCount(), 4) << "what the backend still opens may be claimed";
  season.status = "";
  season.next_start_date = 0;
  EXPECT_TRUE(season.IsActive());

  const auto claim = Send<BattlePassRewardClaimRequest>(season.rewards[0].code);
  WaitUntil([&] { return claim.Ready(); });
  EXPECT_EQ(claim.Value()->answer.pack.size(), 1);
}

TEST_F(ProgressTest, CountdownsReadWell) {
  struct Case {
    int64_t seconds;
    const char *brief, *whole;
  };
  const Case cases[] = {{59, "0m 59s", "0m 59s"},        {90, "1m 30s", "1 minute"},
                        {3599, "59m 59s", "59 minutes"}, {3600, "1h 0m", "1 hour"},
                        {7200, "2h 0m", "2 hours"},      {86'399, "23h 59m", "23 hours"},
                        {86'400, "1d 0h", "2 days"},     {90'061, "1d 1h", "2 days"}};
  LocalisationManager::Get().ReadStrings(host.texts.Strings());
  for (const Case& one : cases) {
    EXPECT_EQ(TimerFormatting::GetShortFormattedEndDateForSeconds(one.seconds).now, one.brief);
    EXPECT_EQ(TimerFormatting::GetFormattedTimeStringFromSeconds(one.seconds).now, one.whole);
  }
  EXPECT_TRUE(TimerFormatting::IsSecondsLessThanOneWeek(604'800));
  EXPECT_FALSE(TimerFormatting::IsSecondsLessThanOneWeek(608'400));
}

}  // namespace
