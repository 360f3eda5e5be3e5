#include "engine/ui/ListView.h"
#include "engine/ui/TextField.h"
#include "matches/leagues/Leaderboard.h"
#include "operator/database/RealtimeDatabase.h"
#include "social/FriendsController.h"
#include "social/friends/FriendRequests.h"
#include "social/profiles/AvatarProfileController.h"
#include "ui/GameScreenTest.h"
#include "ui/navigation/BottomTabBarController.h"
#include "ui/navigation/TabBarController.h"
#include "ui/widgets/SearchContainerController.h"

namespace {

struct FriendsControllerTest : GameScreenTest {
  void Befriend(const char* other, int online, int64_t away) {
    host.Change([&] {
      host.store.Run("INSERT INTO follow VALUES (?1, ?2, 0), (?2, ?1, 0)", player->custId, other);
      host.database.Write(DataPath("following/" + player->custId), other, host.Now());  // so they hear of it
      host.store.Run("UPDATE customer SET seen = ? WHERE id = ?", host.Now() - away, other);
      host.database.Write(DataPath(fmt::format("cust_profiles/{}/onlineV2", other)), online, host.Now());
    });
  }
};

TEST_F(FriendsControllerTest, NobodyChangesPlacesInTheList) {
  constexpr int64_t minute = 60'000;
  Befriend("1010", 0, minute);
  Befriend("1011", 1, 30 * minute);
  for (const auto& [delay, first] : {std::pair(0.0, "1011"), {3.0, "1010"}}) {
    Open("AlertsScene");
    services->network->faults = {.delay = delay, .only = "onlineV2"};
    world->scenes.Load("FriendsScene");
    Wait(0.2);
    ASSERT_TRUE(Appears("battleButton", 2)) << "who is online isn't waited for for long";
    for (int i = 0; i < 2; ++i, Wait(4))
      EXPECT_EQ(world->Find<ListView>()->ActiveCells().front()->key, first) << delay;
  }
}

TEST_F(FriendsControllerTest, FriendsWhoAreKnownDontWaitForTheAnswer) {
  Befriend("1010", 0, 0);
  Open("FriendsScene");
  Open("AlertsScene");
  services->network->faults = {.delay = 10, .only = "followers"};
  Open("FriendsScene");
  EXPECT_TRUE(Appears("battleButton", 2));
}

TEST_F(FriendsControllerTest, WhoHasComeOnlineSinceTheLastVisitStandsFirst) {
  constexpr int64_t hour = 3600'000;
  Befriend("1010", 0, hour);
  Befriend("1011", 0, 24 * hour);
  Open("FriendsScene");
  Open("AlertsScene");
  host.Change([&] {
    host.store.Run("UPDATE customer SET seen = ? WHERE id = 1011", host.Now());
    host.database.Write(DataPath("cust_profiles/1011/onlineV2"), 1, host.Now());
  });
  Open("FriendsScene");
  Wait(2);
  EXPECT_EQ(world->Find<ListView>()->ActiveCells().front()->key, "1011");
}

TEST_F(FriendsControllerTest, ASearchAndAnotherTabShowTheFirstOfMany) {
  host.Change([&] {
    host.store.Run("INSERT INTO follow SELECT id, ?, 0 FROM customer WHERE id < 1049", player->custId);
    host.store.Run("INSERT INTO follow SELECT ?, id, 0 FROM customer WHERE id < 1025", player->custId);
  });
  Open("FriendsScene");
  const auto startsAnew = [&](const std::function<void()>& looksForOthers) {
    ListView& list = *world->Find<ListView>();
    list.SetListPosition(1500);
    EXPECT_GT(list.FirstDataIndex(), 0);
    looksForOthers();
    Wait(1);
    return list.FirstDataIndex() == 0;
  };
  EXPECT_TRUE(startsAnew([&] { world->Find<TabBarController>()->ButtonTwoPressed(); }));
  EXPECT_TRUE(startsAnew([&] { world->Find<SearchContainerController>()->searchBar->SetText("e"); }));
  EXPECT_TRUE(startsAnew([&] { world->Find<SearchContainerController>()->Clear(); }));
}

TEST_F(FriendsControllerTest, WhoHasOnlyAskedFindsMoreToAsk) {
  host.Change([&] { host.store.Run("INSERT INTO follow VALUES (?, 1010, 0)", player->custId); });
  Open("FriendsScene");
  EXPECT_TRUE(Appears("addFriendView", 5));
}

TEST_F(FriendsControllerTest, WhoseFriendshipHasEndedLeavesTheListAtOnce) {
  for (const char* button : {"friendButton", "blockButton"}) {
    Befriend("1010", 0, 0);
    Open("FriendsScene");
    Press("battleButton");
    services->network->faults = {.delay = 5, .only = "followers"};
    Press(button);
    Press("warnedButton");
    EXPECT_FALSE(world->Find("battleButton")) << button;
    services->network->faults = {};
  }
}

TEST_F(FriendsControllerTest, WhoIsUnblockedDoesntComeBackWithAnOlderList) {
  Befriend("1012", 0, 0);
  for (const int other : {1010, 1011}) Send<BlockUserRequest>(TQBlockedUser{.blocked = other});
  Open("FriendsScene");
  world->Find<FriendsController>()->TabBarButtonPressed(2);
  services->network->faults = {.delay = 2, .only = "blocked/me"};
  Press("unblockButton");
  Press("unblockButton");
  EXPECT_FALSE(Appears("unblockButton", 5));
}

TEST_F(FriendsControllerTest, WhomAnotherDeviceHasBlockedIsListed) {
  Befriend("1011", 0, 0);
  host.Change([&] { host.store.Run("INSERT INTO block VALUES (?, 1010, 0)", player->custId); });
  Open("FriendsScene");
  world->Find<FriendsController>()->TabBarButtonPressed(2);
  EXPECT_TRUE(Appears("unblockButton", 5));
}

TEST_F(FriendsControllerTest, WhoeverFindsFriendsComesBackToWhereTheyWereMissing) {
  int other = 1010;
  for (const auto& [scene, row] :
       {std::pair("LeaderboardsScene", "LeagueCell"), {"TradesSelectFriendScene", "TradeFriendsCell"}}) {
    host.Change([&] { host.store.Run("DELETE FROM follow"); });
    Open(scene);
    if (auto* board = world->Find<Leaderboard>()) board->TabBarButtonPressed(1);
    Press("wayOnButton");
    ASSERT_TRUE(world->Find<FriendsController>()) << scene;
    Befriend(std::to_string(other++).c_str(), 0, 0);
    world->backPressed();
    EXPECT_TRUE(Appears(row, 5)) << scene;
  }
}

TEST_F(FriendsControllerTest, AChallengeThatNobodyAnswersCanBeLeft) {
  std::string ben;
  host.Change([&] { ben = host.customers.Enter("ben", host.Now()); });
  for (const auto& [other, takesChallenges] : {std::pair("1011", false), {ben.c_str(), true}}) {
    Befriend(other, 1, 0);
    AvatarProfileController::LoadCustomerSummary(other, world->Root());
    ASSERT_TRUE(Appears("casualBattleButton"));
    Wait(1);
    EXPECT_EQ(world->Find("casualBattleButton")->Get<Button>()->Interactable(), takesChallenges);
    if (!takesChallenges) world->Find<AvatarProfileController>()->Close();
    Wait(1);
  }
  services->network->faults = {.delay = 100, .only = "deckV2"};
  Press("casualBattleButton");
  Press("leaveButton");
  EXPECT_FALSE(CanvasOverlay::Instance()->LoadingViewActive());
  EXPECT_TRUE(world->Find("casualBattleButton"));
}

TEST_F(FriendsControllerTest, InvitationsThatDidntComeAreAskedForAgain) {
  services->network->faults = {.lostAnswers = 100, .only = "referral"};
  Open("FriendsScene");
  world->Find<BottomTabBarController>()->ButtonPressedForIndex(2);
  ASSERT_TRUE(Appears("retryButton", 300));
  services->network->faults = {};
  Press("retryButton");
  EXPECT_TRUE(Appears("TierRow"));
  EXPECT_FALSE(world->Find("retryButton"));
}

}  // namespace
