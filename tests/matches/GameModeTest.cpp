#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "engine/ui/Text.h"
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
}

TEST_F(GameScreenTest, LeaguesAndEventsOpenOnceThereIsAConnection) {
  world->clock.DriveByHand(host.seasons.At(Channel::Event, host.Now()).next + 1000);  // one has just begun
  for (const auto& [scene, missing] :
       {std::pair("GameModeSceneCombined", "leaderboard/status"), {"EventsScene", "tiers"}}) {
    services->network->faults = {.lostAnswers = 100, .only = missing};
    Open(scene);
    ASSERT_TRUE(Appears("retryButton", 300)) << scene;
    EXPECT_FALSE(world->Find("selectDeckButton"));
    services->network->faults = {};
    Press("retryButton");
    EXPECT_TRUE(Appears("selectDeckButton")) << scene;
    EXPECT_FALSE(world->Find("retryButton"));
  }
}

struct SeasonsEndTest : GameScreenTest {
  SeasonsEndTest() {
    host.Change([&] { host.standings.Count(player->custId, Channel::League, true, 1000, host.Now()); });
  }
  void EndSeason() { world->clock.DriveByHand(host.seasons.At(Channel::League, host.Now()).next + 1000); }
  std::string NamesOnShow() {
    std::string names;
    world->Root().Visit([&](Object& part) {
      if (part.name == "usernameLabel" && part.ActiveInHierarchy()) names += part.Get<Text>()->GetText();
    });
    return names;
  }
};

TEST_F(SeasonsEndTest, TheNextSeasonHasItsOwnStandings) {
  Open("GameModeSceneCombined");
  world->Find("tabBar")->Get<TabBarControllerV2>()->SelectTabByName("LEADERBOARD");
  ASSERT_TRUE(Appears("LeagueCell"));
  Wait(1);
  const std::string before = NamesOnShow();
  EndSeason();
  host.Change([&] { host.standings.Claim(player->custId, Channel::League, host.Now()); });  // elsewhere
  Wait(30);  // the session is renewed, too
  ASSERT_TRUE(Appears("LeagueCell"));
  EXPECT_NE(NamesOnShow(), before);
}

TEST_F(SeasonsEndTest, TheLeagueIsOpenUntilTheOperatorEndsItWhateverTheDevicesClockSays) {
  operatorLead = -3'600'000;
  EndSeason();
  Open("GameModeSceneCombined");
  ASSERT_TRUE(Appears("selectDeckButton"));
  EXPECT_TRUE(world->Find("selectDeckButton")->Get<Button>()->Interactable());
}

TEST_F(SeasonsEndTest, HomeHasTheRewardThoughTheDevicesClockIsAhead) {
  AppStaticData::Get().publicVariables.remoteConfig = {{"leaguesEnabled", true}};
  world->clock.DriveByHand(host.seasons.At(Channel::League, host.Now()).next - 10'000);
  Open("HomeScreen");
  Wait(1);
  operatorLead = -100'000;
  Wait(90);
  EXPECT_FALSE(player->leagueRewardToClaim);
  Wait(90);
  EXPECT_TRUE(player->leagueRewardToClaim);
}

TEST_F(SeasonsEndTest, ARewardThatWasClaimedElsewhereHoldsNobodyUp) {
  EndSeason();
  Open("GameModeSceneCombined");
  ASSERT_TRUE(Appears("collectButton"));
  host.Change([&] { host.standings.Claim(player->custId, Channel::League, host.Now()); });
  Press("collectButton");
  EXPECT_TRUE(Appears("selectDeckButton"));
  EXPECT_FALSE(world->Find("collectButton") || world->Find("ErrorView"));
}

}  // namespace
