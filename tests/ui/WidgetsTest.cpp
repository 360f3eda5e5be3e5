#include "app/LocalisationManager.h"
#include "settings/LanguagePopup.h"
#include "ui/InterfaceTest.h"
#include "ui/navigation/BluePrintSlideViewController.h"
#include "ui/navigation/BottomTabBarController.h"
#include "ui/navigation/GenericCameraController.h"
#include "ui/navigation/TabBarController.h"
#include "ui/widgets/Countdown.h"
#include "ui/widgets/DragItemManager.h"
#include "ui/widgets/DraggableItem.h"
#include "ui/widgets/EmptyStateHelper.h"
#include "ui/widgets/PreferenceSwitch.h"

namespace {

struct WidgetsTest : InterfaceTest {};

struct TabOwner : Component, TabBarDelegate {
  std::vector<int> pressed;
  void TabBarButtonPressed(int tab) override { pressed.push_back(tab); }
};

TEST_F(WidgetsTest, TabsTellTheirOwnerAndCanBeFoundByName) {
  Object& screen = world->Root().AddChild("screen");
  auto& owner = screen.Add<TabOwner>();
  auto& tabs = Templates::Create<TabBarControllerV2>("Gallery/LeagueTabs", screen);
  ASSERT_EQ(tabs.TabCount(), 3);
  tabs.GetButton(1)->Click();
  tabs.SelectTabByName("PRIZES");
  tabs.SelectTabByName("nothing");
  tabs.ButtonOneUpdateUI();
  EXPECT_EQ(owner.pressed, (std::vector{1, 2})) << "the looks alone tell nobody";
  EXPECT_EQ(tabs.SelectedIndex(), 0);
  EXPECT_FALSE(tabs.GetButton(3));
  tabs.ShowTab(0, false);
  EXPECT_EQ(tabs.GetButton(1)->object().rect.AnchorMax().x, 0.5f) << "those that are left share the width";
}

TEST_F(WidgetsTest, ViewsSlideAndOnlyTheOneReachedStays) {
  Object& screen = world->Root().AddChild("views");
  for (const char* name : {"a", "b", "c"}) screen.AddChild(name);
  auto& camera = screen.Add<GenericCameraController>();
  camera.ThirdViewButtonPressed();
  EXPECT_TRUE(Shown("a") && Shown("c"));
  camera.SecondViewButtonPressed();  // while the first slide is on its way
  Wait(0.5);
  EXPECT_FALSE(Shown("a") || Shown("c"));
  EXPECT_EQ(Shown("b")->rect.AnchoredPosition().x, 0);
  camera.SecondViewButtonPressed();
  EXPECT_FALSE(Shown("a"));
}

TEST_F(WidgetsTest, ACountdownAsksForWhatComesNextAgainButNotAllTheTime) {
  Object& label = world->Root().AddChild("label");
  label.Add<Text>();
  auto& countdown = label.Add<Countdown>();
  const int64_t end = world->clock.UtcSeconds() + 10;
  int asked = 0;
  countdown.askNext.Add([&] {
    ++asked;
    countdown.To(end);  // by the operator's clock it hasn't come yet
  });
  countdown.To(end);
  Wait(14);
  EXPECT_EQ(asked, 0);
  Wait(2);
  EXPECT_EQ(asked, 1);
  Wait(600);
  EXPECT_GT(asked, 10);
  EXPECT_LT(asked, 15);
}

TEST_F(WidgetsTest, WhoeverSleptThroughACountdownNeedntWait) {
  Object& label = world->Root().AddChild("label");
  label.Add<Text>();
  auto& countdown = label.Add<Countdown>();
  int asked = 0, looked = 0;
  countdown.askNext.Add([&] { ++asked; });
  countdown.Every(60, [&] { ++looked; });
  countdown.To(world->clock.UtcSeconds() + 600);
  Wait(1);
  world->clock.DriveByHand(world->clock.UtcNow() + 8 * 3'600'000);
  Wait(0.5);
  EXPECT_EQ(asked, 1);
  EXPECT_EQ(looked, 1) << "once, not as often as it would have been";
}

TEST_F(WidgetsTest, ASidePanelSlidesInAndTheBackKeySendsItOut) {
  auto& panel = Make<BluePrintSlideViewController>("Gallery/SidePanel");
  panel.SlideView();
  panel.SlideView();  // ignored while it moves
  EXPECT_FALSE(Shown("background")->Get<Button>()->Interactable());
  Wait(0.4);
  EXPECT_TRUE(panel.IsOpen());
  EXPECT_TRUE(Shown("background")->Get<Button>()->Interactable());
  Back();
  EXPECT_FALSE(Shown("SidePanel"));
}

TEST_F(WidgetsTest, AnotherLanguageChangesEveryTextOnShow) {
  auto& texts = LocalisationManager::Get();
  texts.ReadStrings(host.texts.Strings());
  auto& empty = Make<EmptyStateHelper>("EmptyStateHelper");
  empty.ShowEmptyState(EmptyStateEnum::COLLECTION_WANT);
  auto& popup = Make<LanguagePopup>("LanguagePopup");
  EXPECT_EQ(TextOf(empty.object(), "headerLabel"), "You have every card");
  const auto languages = texts.Languages();
  const auto portuguese =
      std::find_if(languages.begin(), languages.end(), [](auto& one) { return one.key == "pt_BR"; });
  ASSERT_NE(portuguese, languages.end());
  popup.buttonsList[portuguese - languages.begin()]->Click();
  EXPECT_EQ(TextOf(empty.object(), "headerLabel"), "Você tem todas as cartas");
  EXPECT_EQ(popup.object().Find("doneButton")->GetInChildren<Text>()->GetText(), "Pronto");
  EXPECT_EQ(popup.selectedIndex, portuguese - languages.begin());
}

TEST_F(WidgetsTest, SwitchesKeepWhatThePlayerChose) {
  auto& option = Make<PreferenceSwitch>("Gallery/BatterySaver");
  EXPECT_FALSE(option.IsOn());
  Pointer tap;
  option.object().GetInChildren<ClickHandler>()->OnPointerClick(tap);
  EXPECT_TRUE(option.IsOn());
  EXPECT_EQ(services->preferences.GetInt("frame_rate"), 30);
}

TEST_F(WidgetsTest, DraggedItemsSwapPlacesAndTheNewOrderIsTold) {
  auto& manager = Make<DragItemManager>("Gallery/DragRow");
  Wait(0.1);
  std::vector<DraggableItem*> items;
  for (int id = 1; id <= 3; ++id) {
    items.push_back(manager.Create());
    items.back()->numericId = id;
  }
  EXPECT_FALSE(manager.Create()) << "all slots are taken";
  std::vector<int> order;
  manager.OnDraggablesUpdated.Add([&](auto& now) { order = DraggableItemExtensions::GetIdsArray(now); });
  const Vec2 from = items[0]->object().rect.Position().Flat(), to = items[2]->object().rect.Position().Flat();
  Pointer finger{.position = to, .delta = to - from};
  items[0]->OnBeginDrag(finger);
  items[0]->OnDrag(finger);
  items[0]->OnEndDrag(finger);
  EXPECT_TRUE(order.empty());
  Wait(0.3);
  EXPECT_EQ(order, (std::vector{3, 2, 1}));
  manager.Destroy();
  EXPECT_TRUE(manager.Create());
}

}  // namespace
