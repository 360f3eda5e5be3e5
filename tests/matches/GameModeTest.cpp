#include "account/Customer.h"
#include "matches/modes/GameModeController.h"
#include "ui/GameScreenTest.h"

namespace {

// Until a first match has been played.
TEST_F(GameScreenTest, ClosedLeaguesDontOpenByTheSwitchBesideCasualMatches) {
  for (const int played : {0, 1}) {
    player->gamesPlayed = played;
    GameModeController::Open(GameStaticData::GameType::CASUAL);
    ASSERT_TRUE(Appears("otherModeButton"));
    Press("otherModeButton");
    EXPECT_EQ(Appears("UnlockLeaguePopup", 2), played == 0);
    EXPECT_EQ(GameModeController::LastMode() == GameStaticData::GameType::LEAGUE, played > 0);
  }
  GameStaticData::ClearData();
}

}  // namespace
