#include "account/Customer.h"
#include "progression/tasks/TasksManager.h"
#include "store/RewardRequests.h"
#include "store/packs/ClaimAndOpen.h"
#include "ui/GameScreenTest.h"
#include "ui/navigation/BottomTabBarController.h"

TEST_F(GameScreenTest, ARefusedClaimChangesNoWayBack) {
  Open("QuestsAndAchievementsScene");
  OpenPackData::Get().closed = [] {};
  const auto claimed = ClaimAndOpen<ClaimLevelRewardRequest>(90);
  WaitUntil([&] { return claimed.Ready(); });
  EXPECT_FALSE(claimed.Value());
  EXPECT_FALSE(OpenPackData::Get().closed) << "the next packs are others";
}

TEST_F(GameScreenTest, AClaimedAchievementRewardNoLongerWaits) {
  auto& tasks = player->Get<TasksManager>();
  host.Change([&] { host.customers.GainXp(player->custId, 20000, host.Now()); });
  const auto list = tasks.GetAchievements();
  WaitUntil([&] { return list.Ready(); });
  const auto rewards = tasks.GetAchievementRewards();
  WaitUntil([&] { return rewards.Ready(); });
  const int waiting = tasks.GetCountOfUnclaimedAchievementRewards();
  ASSERT_GT(waiting, 0);
  Open("QuestsAndAchievementsScene");
  world->Find<BottomTabBarController>()->ButtonPressedForIndex(3);
  Wait(0.5);
  Press("claimButton");
  ASSERT_TRUE(Appears("skipButton"));
  OpenPackData::Close();
  EXPECT_TRUE(Appears("rewardsInfoHeader")) << "where it was claimed";
  EXPECT_EQ(tasks.GetCountOfUnclaimedAchievementRewards(), waiting - 1);
}
