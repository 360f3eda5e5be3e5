#include "account/Currency.h"
#include "account/CurrencyContainerController.h"
#include "progression/tasks/TasksManager.h"
#include "ui/GameScreenTest.h"
#include "ui/effects/ItemDisplayerV2.h"

namespace {

struct QuestsScreenTest : GameScreenTest {
  void ClaimFirst() {
    player->Get<TasksManager>().GetQuests();
    Wait(1);
    host.Change([&] { host.store.Run("UPDATE quest SET progress = 1, finished = 1 WHERE code = 'BG_001'"); });
    Open("QuestsAndAchievementsScene");
    Press("claimButton");
  }
  // All quests that the operator has dealt so far, and those that it deals then.
  void ClaimAll() {
    for (int i = 0; i < 3; ++i) {
      host.Change([&] { host.store.Run("UPDATE quest SET finished = 1, claimed = 1"); });
      player->Get<TasksManager>().GetQuests();
      Wait(1);
    }
  }
};

TEST_F(QuestsScreenTest, OnceAllAreClaimedItSaysWhenNewOnesCome) {
  Open("QuestsAndAchievementsScene");
  ASSERT_TRUE(Appears("QuestCell"));
  ClaimAll();
  EXPECT_FALSE(world->Find("QuestCell"));
  EXPECT_TRUE(world->Find("emptyState"));
  ASSERT_TRUE(world->Find("timerLabel"));
  EXPECT_NE(world->Find("timerLabel")->Get<Text>()->GetText(), "");

  world->clock.DriveByHand(world->clock.UtcNow() + 25 * 3600'000, 0);
  EXPECT_TRUE(Appears("QuestCell", 30)) << "the next day";
}

TEST_F(QuestsScreenTest, OtherNewsOfTheBalancesWaitUntilTheRewardHasFlownIn) {
  ClaimFirst();
  const ItemDisplayerV2& coins = world->Find<CurrencyContainerController>()->Counter(Currency::coins);
  player->UpdateBalances({{Currency::coins, 5000}});
  EXPECT_LT(coins.Quantity(), 5000);
  Wait(4);
  player->CurrencyUpdateInvoke();
  EXPECT_EQ(coins.Quantity(), 5000);
}

TEST_F(QuestsScreenTest, AQuestThatMovesUnderTheFingerIsntFollowed) {
  ClaimFirst();
  WaitUntil([&] { return !world->Find("DoneQuestCell"); });
  const auto press = [&] { Tap(world->Find("QuestCell")->rect.WorldRect().Center()); };
  Wait(0.2);
  press();
  Wait(1.5);
  ASSERT_EQ(world->scenes.Active(), "QuestsAndAchievementsScene");
  press();
  Wait(1.5);
  EXPECT_NE(world->scenes.Active(), "QuestsAndAchievementsScene");
}

}  // namespace
