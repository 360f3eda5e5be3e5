#include "app/AppStaticData.h"
#include "engine/ui/Toggle.h"
#include "matches/leagues/Leaderboard.h"
#include "social/friends/FriendRequests.h"
#include "store/products/IAPManager.h"
#include "store/rewards/RewardsPopup.h"
#include "ui/GameScreenTest.h"
#include "ui/navigation/BottomTabBarController.h"

namespace {

TEST_F(GameScreenTest, SeasonsEndAndBeginThoughTheDevicesClockIsAhead) {
  operatorLead = -8000;
  const int64_t now = host.Now(), closes = now + host.seasonPass.TimeLeft(now);
  world->clock.DriveByHand(closes - 9000);
  Open("BattlePassScene");
  ASSERT_TRUE(Appears("SeasonRow"));
  Wait(30);
  EXPECT_FALSE(world->Find("SeasonRow"));
  world->clock.DriveByHand(host.seasons.At(Channel::League, closes).next - 5000);
  EXPECT_TRUE(Appears("SeasonRow", 30));
}

TEST_F(GameScreenTest, WhatTheSeasonTellsMakesRoomForTheNextScreen) {
  Open("BattlePassScene");
  Press("infoButton");
  ASSERT_TRUE(AppStaticData::Get().activePopup);
  world->scenes.Load("LeaderboardsScene", SceneMode::Add);
  Wait(1);
  EXPECT_FALSE(AppStaticData::Get().activePopup);
}

TEST_F(GameScreenTest, PremiumIsThereAsSoonAsItIsBought) {
  Open("BattlePassScene");
  ASSERT_TRUE(Appears("premiumLock"));
  services->network->faults.delay = 5;
  player->Get<IAPManager>().Bought({.productId = "season_pass"});
  Wait(0.5);
  EXPECT_FALSE(world->Find("premiumLock"));
}

TEST_F(GameScreenTest, PremiumThatWasBoughtOnAnotherDeviceIsNotOfferedOnceMore) {
  Open("BattlePassScene");
  ASSERT_TRUE(Appears("premiumLock"));
  host.Change([&] { host.seasonPass.GivePremium(player->custId, host.Now()); });
  player->possessionsChanged();
  Wait(2);
  EXPECT_FALSE(world->Find("premiumLock"));
}

TEST_F(GameScreenTest, TheWayBackFromTheBestPlayersLeadsToTheLevels) {
  Open("LevelsScene");
  Press("leaderboardButton");
  ASSERT_EQ(world->scenes.Active(), "LeaderboardsScene");
  world->scenes.ActiveRoot()->Find("backButton")->Get<Button>()->Click();
  Wait(1);
  EXPECT_EQ(world->scenes.Active(), "LevelsScene");

  Open("ShopScene");
  RewardsPopup::Open(RewardsPopup::Levels);
  Press("leaderboardButton");
  world->backPressed();
  EXPECT_TRUE(Appears("leaderboardButton", 5));
}

TEST_F(GameScreenTest, AStarShowsInTheListThoughItsAnswerComesAfterTheDetail) {
  Open("QuestsAndAchievementsScene");
  world->Find<BottomTabBarController>()->ButtonPressedForIndex(2);
  Press("cell");
  services->network->faults = {.delay = 2, .only = "starred"};
  world->Find("notificationToggleButton")->Get<Toggle>()->SetOn(true);
  world->backPressed();
  Wait(3);
  EXPECT_TRUE(world->Find("favouriteButton")->Get<Toggle>()->IsOn());
}

TEST_F(GameScreenTest, WhoseFriendshipEndsLeavesTheBestPlayersAmongFriends) {
  Send<AddFriendRequest>("1001", "");  // who accepts at once
  Wait(1);
  Open("LeaderboardsScene");
  world->Find<Leaderboard>()->TabBarButtonPressed(1);
  ASSERT_TRUE(Appears("LeagueCell"));
  Send<RejectFriendRequest>("1001");
  Wait(2);
  EXPECT_FALSE(world->Find("LeagueCell"));
}

}  // namespace
