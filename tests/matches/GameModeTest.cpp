#include "account/Customer.h"
#include "matches/modes/GameModeController.h"
#include "ui/GameScreenTest.h"
#include "ui/navigation/TabBarController.h"

namespace {

// Who has played no match yet is taught first.
TEST_F(GameScreenTest, ClosedLeaguesDontOpenByTheSwitchBesideCasualMatches) {
  CardSummaryManager::Instance()->RefreshCardSummary({});
  for (const int played : {0, 1}) {
    player->gamesPlayed = played;
    GameModeController::Open(GameStaticData::GameType::CASUAL);
    ASSERT_TRUE(Appears("otherModeButton"));
    Press("otherModeButton");
    EXPECT_EQ(Appears("startButton", 5), played == 0);
    EXPECT_EQ(GameModeController::LastMode() == GameStaticData::GameType::LEAGUE, played > 0);
    if (played > 0) continue;
    Press("homeButton");
    ASSERT_TRUE(Appears("leaguesButton"));
  }
  GameStaticData::ClearData();
}

TEST_F(GameScreenTest, RanksThatComeLateOpenAtThePlayersOwn) {
  for (const bool theyCome : {true, false}) {
    services->network->faults = {.delay = 3, .lostAnswers = theyCome ? 0 : 100, .only = "tiers"};
    GameModeController::Open(GameStaticData::GameType::LEAGUE);
    ASSERT_TRUE(Appears("selectDeckButton"));
    world->Find("tabBar")->Get<TabBarControllerV2>()->SelectTabByName("RANKS");
    EXPECT_FALSE(Appears("currentFrame", 1));
    EXPECT_TRUE(Appears(theyCome ? "currentFrame" : "wayOnButton", 300));
  }
  GameStaticData::ClearData();
}

TEST_F(GameScreenTest, LeaguesOpenOnceThereIsAConnection) {
  services->network->faults = {.lostAnswers = 100, .only = "leaderboard/status"};
  GameModeController::Open(GameStaticData::GameType::LEAGUE);
  ASSERT_TRUE(Appears("retryButton", 300));
  services->network->faults = {};
  Press("retryButton");
  EXPECT_TRUE(Appears("selectDeckButton"));
  EXPECT_FALSE(world->Find("retryButton"));
  GameStaticData::ClearData();
}

}  // namespace
