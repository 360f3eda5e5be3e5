#include "app/AppStaticData.h"
#include "app/Backend.h"
#include "app/BackendRequest.h"
#include "engine/ui/Canvas.h"
#include "ui/InterfaceTest.h"
#include "ui/navigation/GenericNavBarController.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/overlay/ErrorView.h"
#include "ui/overlay/LeagueRoomNotification.h"
#include "ui/overlay/LoadingView.h"
#include "ui/overlay/NotificationController.h"
#include "ui/popups/BasicPopupController.h"

namespace {

struct OverlayTest : InterfaceTest {
  CanvasOverlay& overlay = *CanvasOverlay::Instance();

  NotificationController& Notify(const char* title) {
    auto& banner = overlay.Notify<NotificationController>("Notifications/GenericNotification");
    banner.SetText(title, true);
    return banner;
  }
  // The titles of what is on show, errors first.
  std::vector<std::string> Showing() {
    std::vector<std::string> titles;
    for (auto* error : world->FindAll<ErrorView>()) titles.push_back(error->Message());
    for (auto* banner : world->FindAll<NotificationController>())
      titles.push_back(TextOf(banner->object(), "titleLabel"));
    return titles;
  }
};
using Titles = std::vector<std::string>;

TEST_F(OverlayTest, TheBackKeyDismissesErrorsThenLeavesTheScreenWhateverBannerIsShown) {
  int left = 0;
  auto& bar = Make<GenericNavBarController>("GenericNavBarController");
  bar.object().actions.push_back({"click", "Leave", [&](Object&) { ++left; }});
  for (const char* title : {"one", "two", "three"}) Notify(title).closeDelay = 60;
  CanvasOverlay::ShowErrorMessage("first");
  CanvasOverlay::ShowErrorMessage("second");
  Wait(0.5);
  EXPECT_EQ(Showing(), (Titles{"first", "second", "one"}));

  world->backPressed();
  Back();
  EXPECT_EQ(Showing(), (Titles{"first", "one"})) << "the error on top goes first, and pressed twice is once";
  Back();
  EXPECT_EQ(left, 0);
  Back();
  EXPECT_EQ(left, 1);
  EXPECT_EQ(Showing(), Titles{"one"});
}

// What one lost line has stopped is told once, also when some of it ends after the player has read that.
TEST_F(OverlayTest, WhoHasReadOfAProblemReadsOfAnotherOneNext) {
  struct Question : BackendRequest<> {
    Question() : BackendRequest(WebRequest::Get("texts/Locale.csv")) { needsSession = false; }
  };
  AppStaticData::Get().configuration.baseUrl = services->network->Address();
  services->network->faults = {.lostAnswers = 1'000, .only = "texts/"};
  const auto first = Send<Question>();
  Wait(5);
  const auto second = Send<Question>();
  WaitUntil([&] { return first.Ready(); });
  Wait(0.5);
  EXPECT_EQ(Showing().size(), 1u);
  Back();
  WaitUntil([&] { return second.Ready(); });
  EXPECT_EQ(Showing(), Titles{});
  const auto tapped = Send<Question>();
  WaitUntil([&] { return tapped.Ready(); });
  EXPECT_EQ(Showing().size(), 1u);
}

TEST_F(OverlayTest, BannersTakeTurnsByThemselvesAndSkipThoseGivenUp) {
  Notify("one");
  Notify("two").object().Destroy();
  Notify("three");
  Wait(1);
  EXPECT_EQ(Showing(), Titles{"one"});
  Wait(2.5);
  EXPECT_EQ(Showing(), Titles{"three"});
  Wait(3);
  EXPECT_EQ(Showing(), Titles{});
}

TEST_F(OverlayTest, BannersThatComeWithOthersLieBelowEachOtherAndLeaveTheRestItsTurn) {
  std::vector<const Object*> quests;
  for (const char* title : {"one", "two", "three", "four"}) {
    auto& banner = Notify(title);
    banner.comesWithOthers = true;
    quests.push_back(&banner.object());
  }
  Notify("alone");
  Wait(1);
  EXPECT_EQ(Showing(), (Titles{"one", "two", "three"}));
  for (const size_t i : {1, 2})
    EXPECT_LT(quests[i]->rect.AnchoredPosition().y + quests[i]->rect.Height(),
              quests[i - 1]->rect.AnchoredPosition().y);
  Wait(2.2);
  EXPECT_EQ(Showing(), Titles{"four"});
  Wait(2.7);
  EXPECT_EQ(Showing(), Titles{"alone"});
}

TEST_F(OverlayTest, ABannerMadeElsewhereKeepsItsTimeWhileItWaits) {
  auto& late = Make<NotificationController>("Notifications/GenericNotification");
  late.SetText("late", true);
  for (const char* title : {"one", "two", "three"}) Notify(title);
  overlay.InsertTaskNotificationOntoCanvas(late.object());
  Wait(9);
  EXPECT_EQ(Showing(), Titles{"late"});
}

TEST_F(OverlayTest, AQuestionIsAnsweredOnceAndTheBackKeyCancelsIt) {
  std::vector<bool> answers;
  const auto ask = [&] {
    BasicPopupController::Ask("Sell?", "", "Sell").Then(&overlay, [&](bool yes) { answers.push_back(yes); });
  };
  ask();
  Wait(0.5);
  Back();
  ask();
  Wait(0.5);
  auto* done = Shown("doneButton")->Get<Button>();
  done->Click();
  done->Click();
  Wait(0.5);
  ask();
  Wait(0.5);
  world->scenes.activeChanged("Shop", "Home");
  Wait(0.5);
  EXPECT_EQ(answers, (std::vector{false, true, false})) << "a question ends with its screen";
  EXPECT_FALSE(Shown("BasicPopupController"));
}

TEST_F(OverlayTest, OnePopupHidesTheScreenUntilTheNextOneDoes) {
  BasicPopupController::Ask("Sell?", "", "Sell");
  Wait(0.5);
  Shown("doneButton")->Get<Button>()->Click();
  world->Run(0.05);  // something is read in between
  BasicPopupController::Ask("All of them?", "", "Sell");
  for (const double end = world->clock.time + 0.5; world->clock.time < end; world->Step(0.01)) {
    float clear = 1;
    for (const auto* popup : world->FindAll<BasicPopupController>())
      clear *= 1 - CanvasGroup::OpacityOf(popup->object());
    ASSERT_LT(clear, 0.1f);
  }
}

TEST_F(OverlayTest, NothingBehindTheLoadingViewAnswersTheBackKeyButAnErrorOverItDoes) {
  BasicPopupController::Ask("Buy?", "", "Buy");
  std::optional<LoadingView> loading(std::in_place), another(std::in_place);
  Wait(0.5);
  Back();
  EXPECT_TRUE(Shown("BasicPopupController"));
  CanvasOverlay::ShowErrorMessage("It was sold out.");
  Back();
  EXPECT_EQ(Showing().size(), 1u) << "nobody has read it yet";
  Back();
  EXPECT_TRUE(Showing().empty());
  EXPECT_TRUE(overlay.LoadingViewActive());
  loading.reset();
  EXPECT_TRUE(overlay.LoadingViewActive()) << "somebody else still waits";
  another.reset();
  Back();
  EXPECT_FALSE(Shown("BasicPopupController"));
}

TEST_F(OverlayTest, PopupsStayBehindWithTheirScreenButNotWhatThePlayerHasToKnow) {
  world->scenes.exists = [](const std::string&) { return true; };
  world->scenes.build = [](const std::string&, Object&) {};
  BasicPopupController::Ask("Buy?", "", "Buy");
  for (int i = 0; i < 3; ++i) CanvasOverlay::ShowErrorMessage("It was sold out.");
  Wait(0.5);
  world->scenes.Load("Shop", SceneMode::Add);
  BasicPopupController::Tell("Welcome", "");  // by whoever leads there
  BasicPopupController::Tell("Welcome", "back");
  Wait(0.5);
  const auto left = world->FindAll<BasicPopupController>();
  ASSERT_EQ(left.size(), 1u);
  EXPECT_EQ(TextOf(left[0]->object(), "messageLabel"), "back") << "the latest of it";
  EXPECT_EQ(Showing(), Titles{"It was sold out."}) << "said once";
}

struct Invitation : LeagueRoomNotification {
  void CloseNotification() override { object().Destroy(); }
};

TEST_F(OverlayTest, LeagueInvitationsAreHeldBackWhileAnyScreenAsksForIt) {
  const auto invite = [&] {
    Object& view = world->Root().AddChild("invitation");
    view.tag = LeagueRoomNotification::tag;
    view.Add<Invitation>();
    overlay.InsertViewOntoCanvas(view);
  };
  invite();
  EXPECT_EQ(Shown("invitation")->Parent()->name, "leagueNotifications");
  overlay.IncreaseNotificationBlockCount();
  overlay.IncreaseNotificationBlockCount();
  world->Step(0.1);
  EXPECT_FALSE(Shown("invitation"));
  overlay.DecreaseNotificationBlockCount();
  EXPECT_FALSE(overlay.CanShowLeagueNotifications());
  overlay.DecreaseNotificationBlockCount();
  overlay.DecreaseNotificationBlockCount();
  EXPECT_TRUE(overlay.CanShowLeagueNotifications());
  invite();
  Notify("one");
  Wait(0.5);
  EXPECT_EQ(Showing(), Titles{}) << "it would cover the answers";
  overlay.ClearAllNotifications();
  Wait(0.5);
  EXPECT_FALSE(Shown("invitation"));
  EXPECT_EQ(Showing(), Titles{"one"});
}

TEST_F(OverlayTest, NothingAsksForAPlayerWhoHasSignedOut) {
  BasicPopupController::Tell("Rank", "");
  Notify("Level");
  CanvasOverlay::ShowErrorMessage("Your session has ended.");
  Wait(0.5);
  overlay.ForgetPlayer();
  EXPECT_FALSE(world->Find<BasicPopupController>()) << "not even for one more frame";
  EXPECT_EQ(Showing(), Titles{"Your session has ended."});
}

}  // namespace
