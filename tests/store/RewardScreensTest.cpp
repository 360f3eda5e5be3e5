#include "links/PushNotificationHandler.h"
#include "store/RedeemCodeView.h"
#include "store/products/IAPManager.h"
#include "store/rewards/RewardChannels.h"
#include "store/rewards/RewardsPopup.h"
#include "ui/GameScreenTest.h"

namespace {

struct RewardScreensTest : GameScreenTest {
  RewardChannels& channels = player->Get<RewardChannels>();

  size_t Packs() { return host.database.Read(DataPath("pack/" + player->custId)).size(); }
  void Load() {
    const Answer<bool> loaded = channels.Load();
    WaitUntil([&] { return loaded.Ready(); });
  }
};

TEST_F(RewardScreensTest, TheWheelStopsAtWhatWasGrantedAndOpensIt) {
  const size_t before = Packs();
  Open("SpinnerScene");
  ASSERT_TRUE(Appears("spinButton"));
  EXPECT_EQ(Packs(), before) << "who leaves now keeps the spin";
  Press("spinButton");
  EXPECT_FALSE(world->Find("spinButton"));
  Wait(1);
  EXPECT_EQ(Packs(), before + 1) << "the player's already, whatever happens now";
  ASSERT_TRUE(Appears("flash"));
  EXPECT_NEAR(std::remainder(world->Find("wheel")->rect.Angle(), 45), 0, 0.01) << "one of eight segments";
  world->scenes.Load("FriendsScene", SceneMode::Add);
  Wait(3);
  EXPECT_EQ(world->scenes.Active(), "FriendsScene") << "the pack would end a friend's battle";
  world->scenes.Unload("FriendsScene");
  WaitUntil([&] { return world->scenes.Active() == "OpenPack"; });
  services->network->faults = {.lostAnswers = 100, .only = "pavixChannel/status"};
  Open("SpinnerScene");
  ASSERT_TRUE(Appears("retryButton", 300)) << "nobody knows yet what brings another spin";
  services->network->faults = {};
  Press("retryButton");
  EXPECT_TRUE(Appears("adButton")) << "the hour isn't over";
}

TEST_F(RewardScreensTest, RemindersComeBackWithThePlayer) {
  services->notifications.Ask();
  constexpr int daily = 30;
  Send<ClaimTimedRewardRequest>(daily);
  Wait(1);
  PushNotificationHandler::ClearForLogout();
  Load();
  ASSERT_EQ(services->notifications.Scheduled().size(), 1u);
  EXPECT_EQ(services->notifications.Scheduled()[0].channel, "DAILY");
}

TEST_F(RewardScreensTest, ThePackWaitsForTheEndOfAScreenThatHasComeMeanwhile) {
  Open("SpinnerScene");
  ASSERT_TRUE(Appears("spinButton"));
  Press("spinButton");
  world->scenes.Load("LeaderboardsScene", SceneMode::Add);
  Wait(15);
  EXPECT_EQ(world->scenes.Active(), "LeaderboardsScene");
  world->scenes.Unload("LeaderboardsScene");
  WaitUntil([&] { return world->scenes.Active() == "OpenPack"; });
}

TEST_F(RewardScreensTest, AnAnswerThatGotLostCostsNothing) {
  const size_t before = Packs();
  services->network->faults = {.lostAnswers = 3, .only = "rewards/period/claim"};
  Open("SpinnerScene");
  ASSERT_TRUE(Appears("spinButton"));
  Press("spinButton");
  EXPECT_TRUE(Appears("flash", 300));
  EXPECT_EQ(Packs(), before + 1);
}

TEST_F(RewardScreensTest, ACodeWhoseAnswerGotLostIsToldOnceAndNotAskedForAgain) {
  services->network->faults = {.lostAnswers = 100, .only = "rewards/redeem"};
  RedeemCodeView::Open("CURIO");
  Press("redeemButton");
  ASSERT_TRUE(Appears("leaveButton"));
  Press("leaveButton");
  EXPECT_EQ(overlay.errors.size(), 1);
  EXPECT_FALSE(world->Find("messageLabel"));
  services->network->faults = {};
  Wait(30);
  EXPECT_FALSE(world->Find<RedeemCodeView>());
}

TEST_F(RewardScreensTest, SomePlayersSpinTwiceAsOften) {
  Load();
  const int64_t period = channels.hourly->totalPeriod;
  player->doubleRewards = true;
  host.Change([&] {
    const std::string flags = "status_user/" + host.customers.UidOf(player->custId) + "/flags";
    host.database.Write(DataPath(flags), {{"DOUBLE_REWARDS", true}}, host.Now());
  });
  Load();
  EXPECT_EQ(channels.hourly->totalPeriod * 2, period);
}

TEST_F(RewardScreensTest, NoClockBringsADayTwice) {
  Open("SpinnerScene");
  RewardsPopup::Open(RewardsPopup::Daily);
  const size_t before = Packs();
  Press("claimButton");
  WaitUntil([&] { return world->scenes.Active() == "OpenPack"; });
  Open("SpinnerScene");
  Load();
  EXPECT_FALSE(channels.DailyReady());
  operatorLead = -26 * 3'600'000LL;  // the device is a day ahead
  world->clock.DriveByHand(world->clock.UtcNow() + 26 * 3'600'000LL);
  EXPECT_TRUE(channels.DailyReady());
  RewardsPopup::Open(RewardsPopup::Daily);
  Press("claimButton");
  Wait(30);
  EXPECT_LE(Packs(), before + 1);
  EXPECT_EQ(world->scenes.Active(), "SpinnerScene");
  EXPECT_FALSE(channels.DailyReady()) << "what was refused is no longer offered";
}

TEST_F(RewardScreensTest, TheDaysOpenOnceThereIsAConnection) {
  channels.daily.reset();
  services->network->faults = {.lostAnswers = 100, .only = "period/channels"};
  Open("SpinnerScene");
  RewardsPopup::Open(RewardsPopup::Daily);
  EXPECT_FALSE(world->Find("day"));
  ASSERT_TRUE(Appears("retryButton", 300));
  services->network->faults = {};
  Press("retryButton");
  EXPECT_TRUE(Appears("day"));

  channels.hourly.reset();
  services->network->faults = {.lostAnswers = 100, .only = "period/channels"};
  RewardsPopup::Open(RewardsPopup::Wheel);
  ASSERT_TRUE(Appears("wheelRetryButton", 300));
  services->network->faults = {};
  Press("wheelRetryButton");
  WaitUntil([&] { return channels.hourly.has_value(); });
  EXPECT_FALSE(world->Find("wheelRetryButton"));
}

TEST_F(RewardScreensTest, AFastClockLeavesTheWheelItsOtherSpins) {
  Open("SpinnerScene");
  ASSERT_TRUE(Appears("spinButton"));
  Press("spinButton");
  ASSERT_TRUE(Appears("flash"));
  operatorLead = -26 * 3'600'000LL;
  world->clock.DriveByHand(world->clock.UtcNow() + 26 * 3'600'000LL);
  Open("SpinnerScene");
  EXPECT_TRUE(Appears("adButton"));
}

TEST_F(RewardScreensTest, NobodyPaysForTheSpinOfTheNextHour) {
  Open("SpinnerScene");
  Press("spinButton");
  ASSERT_TRUE(Appears("startButton"));
  Open("SpinnerScene");
  ASSERT_TRUE(Appears("adButton"));
  world->clock.DriveByHand(channels.hourly->nextReward + 1000);
  EXPECT_TRUE(Appears("spinButton"));
}

TEST_F(RewardScreensTest, TheShopOpensAtATabPressedBefore) {
  constexpr int gems = 2;
  services->network->faults = {.delay = 3, .only = "store/"};
  world->scenes.Load("ShopScene");
  ASSERT_TRUE(Appears("bottomTabBar"));
  const auto* tabs = world->Find<BottomTabBarController>();
  tabs->GetButton(gems)->Click();
  ASSERT_TRUE(Appears("ShopRow"));
  Wait(1);
  EXPECT_EQ(tabs->SelectedIndex(), gems);
  EXPECT_GT(world->Find("scroller")->Get<ListView>()->ListPosition(), 0);
}

TEST_F(RewardScreensTest, TheShopOpensOnceThereIsAConnection) {
  services->network->faults = {.lostAnswers = 100, .only = "store/"};
  Open("ShopScene");
  ASSERT_TRUE(Appears("wayOnButton", 300));
  EXPECT_FALSE(world->Find("ShopDailyReward"));
  services->network->faults = {};
  Press("wayOnButton");
  EXPECT_TRUE(Appears("ShopRow"));
  EXPECT_FALSE(world->Find("wayOnButton"));

  for (RWProduct& product : player->Get<IAPManager>().products) product.SetTimeLeft(1);
  Wait(2);
  channels.updated();
  Wait(1);
  EXPECT_FALSE(world->Find("ShopRow")) << "all offers have ended";
  EXPECT_TRUE(Appears("ShopRow", 15)) << "the next ones have begun";
  EXPECT_FALSE(world->Find("wayOnButton"));
}

}  // namespace
