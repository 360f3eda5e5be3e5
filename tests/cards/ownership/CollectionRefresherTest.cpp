#include "cards/ownership/CollectionRefresher.h"

#include "app/LocalisationManager.h"
#include "app/Localised.h"
#include "cards/CardWorld.h"

TEST(CollectionRefresher, BlocksTheScreenUntilEverythingIsFetched) {
  CardWorld test;
  test.SignIn();
  Object& screen = test.world->Root().AddChild("screen");
  screen.AddChild("refreshCollectionButton").Add<Button>();
  Object& text = screen.AddChild("refreshCollectionText");
  text.Add<Localised>();
  const std::string& label = text.Add<Text>().GetText();
  auto& overlay = test.world->Root().AddChild("overlay").Add<CanvasOverlay>();
  const auto blocked = [&] { return overlay.LoadingViewActive(); };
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
  EXPECT_TRUE(blocked());
  EXPECT_FALSE(button.Interactable());
  EXPECT_EQ(label, "Refreshing...");

  test.WaitUntil([&] { return !blocked(); });
  EXPECT_FALSE(CardSummaryManager::Instance()->GetOwnedCMIDs().empty());
  EXPECT_FALSE(button.Interactable());
  EXPECT_EQ(label, "Refresh Complete!");
  test.Wait(1.5);
  EXPECT_TRUE(button.Interactable());
  EXPECT_EQ(label, "Refresh Collection");
  EXPECT_EQ(told, "called refreshed");

  test.services->network->faults = {.lostAnswers = 100, .only = "cards/summary"};
  refresher.BeginRefreshCardSummary();
  test.WaitUntil([&] { return !blocked(); });
  EXPECT_EQ(label, "Refresh Collection") << "nothing came";
  test.services->network->faults = {};

  // A screen left in the middle of it can be used when it is shown again.
  refresher.BeginRefreshCardSummary();
  test.Wait(0.5);
  screen.SetActive(false);
  screen.SetActive(true);
  EXPECT_FALSE(blocked());
  EXPECT_TRUE(button.Interactable());
}

TEST(CollectionRefresher, BringsTheCardsInTheNewLanguageAlsoToWhoeverWentBack) {
  CardWorld test;
  test.SignIn();
  test.world->Root().AddChild("overlay").Add<CanvasOverlay>();
  auto& refresher = test.world->Root().AddChild("screen").Add<CollectionRefresher>();
  const std::string english = DatabaseManager::GetCardModelWithCode("BLUEWHALE")->name;
  LocalisationManager::Get().languageKey = "de_DE";
  test.services->network->faults.offline = true;
  refresher.BeginRefreshCardSummary();
  test.Wait(1);
  Backend::Current().GiveUpWaiting(0);
  test.Wait(1);
  test.services->network->faults.offline = false;
  test.Wait(30);
  EXPECT_NE(DatabaseManager::GetCardModelWithCode("BLUEWHALE")->name, english);
}
