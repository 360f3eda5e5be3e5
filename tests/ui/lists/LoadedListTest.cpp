#include "ui/lists/LoadedList.h"

#include "ui/GameScreenTest.h"
#include "ui/navigation/TabBarController.h"

namespace {

TEST_F(GameScreenTest, AListThatFailedIsAskedForAgain) {
  services->network->faults = {.lostAnswers = 100, .only = "leaderboard"};
  Open("LeaderboardsScene");
  EXPECT_TRUE(Appears("spinner"));
  ASSERT_TRUE(Appears("wayOnButton", 300)) << "after all attempts";
  EXPECT_FALSE(world->Find("spinner"));
  services->network->faults = {};
  Press("wayOnButton");
  EXPECT_TRUE(Appears("LeaderboardHeaderCell"));
  EXPECT_FALSE(world->Find("wayOnButton"));

  services->network->faults = {.delay = 3, .only = "leaderboard"};
  world->Find<LoadedList>()->Reload();
  Wait(0.5);
  services->network->faults = {};
  world->Find<TabBarControllerV2>()->ButtonTwoPressed();
  ASSERT_TRUE(Appears("wayOnButton")) << "nobody is there yet";
  Wait(3);
  EXPECT_FALSE(world->Find("LeaderboardHeaderCell")) << "a late answer belongs to the other tab";
  Press("wayOnButton");
  EXPECT_EQ(world->scenes.Active(), "FriendsScene");
}

TEST_F(GameScreenTest, AListThatIsAskedForTwiceShowsTheFirstAnswer) {
  services->network->faults = {.delay = 3, .only = "leaderboard"};
  Open("LeaderboardsScene");
  Wait(1);
  world->Find<LoadedList>()->Reload();
  EXPECT_TRUE(Appears("LeaderboardHeaderCell", 2));
}

TEST_F(GameScreenTest, AFailedReloadLeavesTheRows) {
  Open("LeaderboardsScene");
  ASSERT_TRUE(Appears("LeaderboardHeaderCell"));
  services->network->faults = {.lostAnswers = 100, .only = "leaderboard"};
  world->Find<LoadedList>()->Reload();
  Wait(300);
  EXPECT_TRUE(world->Find("LeaderboardHeaderCell"));
}

}  // namespace
