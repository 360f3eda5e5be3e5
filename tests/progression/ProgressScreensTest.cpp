#include "ui/GameScreenTest.h"

namespace {

TEST_F(GameScreenTest, TheWayBackFromTheBestPlayersLeadsToTheLevels) {
  Open("LevelsScene");
  Press("leaderboardButton");
  ASSERT_EQ(world->scenes.Active(), "LeaderboardsScene");
  world->scenes.ActiveRoot()->Find("backButton")->Get<Button>()->Click();
  Wait(1);
  EXPECT_EQ(world->scenes.Active(), "LevelsScene");
}

}  // namespace
