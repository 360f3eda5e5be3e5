#include "cards/ownership/CollectionRefresher.h"

#include "cards/CardWorld.h"

TEST(CollectionRefresher, BlocksTheScreenUntilEverythingIsFetched) {
  CardWorld test;
  test.SignIn();
  Object& screen = test.world->Root().AddChild("screen");
  screen.AddChild("refreshCollectionButton").Add<Button>();
  Object& blocker = screen.AddChild("UIBlockButton");
  blocker.SetActive(false);
  auto& refresher = screen.Add<CollectionRefresher>();
  Binder binder(refresher);
  refresher.Bind(binder);
  Button& button = *screen.GetInChildren<Button>();

  std::string told;
  refresher.OnRefreshCalled.Add([&] { told += "called "; });
  refresher.OnCollectionRefreshed.Add([&] { told += "refreshed"; });
  test.services->network->faults.delay = 2;
  refresher.BeginRefreshCardSummary();
  test.Wait(1.5);
  EXPECT_TRUE(blocker.ActiveSelf());
  EXPECT_FALSE(button.Interactable());

  test.WaitUntil([&] { return !blocker.ActiveSelf(); });
  EXPECT_FALSE(CardSummaryManager::Instance()->GetOwnedCMIDs().empty());
  EXPECT_FALSE(button.Interactable());
  test.Wait(1.5);
  EXPECT_TRUE(button.Interactable());
  EXPECT_EQ(told, "called refreshed");

  // A screen left in the middle of it can be used when it is shown again.
  refresher.BeginRefreshCardSummary();
  test.Wait(0.5);
  screen.SetActive(false);
  screen.SetActive(true);
  EXPECT_FALSE(blocker.ActiveSelf());
  EXPECT_TRUE(button.Interactable());
}
