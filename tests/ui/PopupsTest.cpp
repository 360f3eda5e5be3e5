#include "app/AppStaticData.h"
#include "app/SceneLoader.h"
#include "engine/ui/AssetFolder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/TextField.h"
#include "progression/tasks/TaskNotification.h"
#include "ui/InterfaceTest.h"
#include "ui/navigation/GenericNavBarController.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/popups/HelpPopupController.h"
#include "ui/popups/SingleSelectPopup.h"
#include "ui/widgets/SearchContainerController.h"

namespace {

struct PopupsTest : InterfaceTest {};

// Several options may be on.
struct ColourPopup : SingleSelectPopup {
  std::vector<int> chosen{1};
  void OptionPressed(int index) override {
    if (std::erase(chosen, index) == 0) chosen.push_back(index);
    UpdateButtonSelectedStatus();
  }
  std::vector<int> Selection() const override { return chosen; }
};

TEST_F(PopupsTest, TheLastOptionThatIsOnCannotBeTurnedOff) {
  ComponentTypes::Add<ColourPopup>();
  const AssetFolder assets({{"theme.xml", "<theme/>"},
                            {"templates/Colours.xml",
                             "<Object components='ColourPopup OneButtonMustBeSelected'>"
                             "<Object id='options'><Button/><Button/><Button/></Object></Object>"}});
  auto& popup = Make<ColourPopup>("Colours");
  const auto press = [&](int index) { popup.buttonsList[index]->Click(); };
  press(0);
  press(1);
  EXPECT_EQ(popup.chosen, std::vector{0});
  press(0);
  EXPECT_EQ(popup.chosen, std::vector{0});
  press(2);
  press(0);
  EXPECT_EQ(popup.chosen, std::vector{2});
}

TEST_F(PopupsTest, TaskBannersSayHowFarItIs) {
  struct Case {
    Json task;
    const char *title, *progress;
  };
  const Case cases[] = {
      {{{"type", "achievement"}, {"progress", 3}, {"threshold", 5}}, "ACHIEVEMENT", "3/5"},
      {{{"type", "seasonal_daily"}, {"progress", 0}, {"threshold", 5}, {"numNewCompletions", 1}},
       "SEASON DAILY QUEST",
       "5/5"},
      {{{"type", "daily"}, {"progress", 0}, {"threshold", 5}}, "DAILY QUEST", "0/5"},
      {{{"type", "odd"}, {"progress", 1}, {"threshold", 0}}, "QUEST", "1/1"},
  };
  for (const Case& one : cases) {
    auto& banner = CanvasOverlay::Instance()->Notify<TaskNotification>("Notifications/TaskNotification");
    banner.updatedTask = FromJson<UpdatedTask>(one.task);
    Wait(0.5);
    EXPECT_EQ(TextOf(banner.object(), "titleLabel"), one.title);
    EXPECT_EQ(TextOf(banner.object(), "progressLabel"), one.progress);
    Wait(4);
  }
}

TEST_F(PopupsTest, TheBackKeyLeadsOutOfAFormBeforeItLeadsOutOfThePopup) {
  SignInAsGuest();
  const Ref<Object> popup = Make<Popup>("CreateAccountPopup").object();
  Wait(0.5);
  for (const char* form : {"emailButton", "googleButton"}) {
    Shown(form)->Get<Button>()->Click();
    Wait(0.5);
    EXPECT_FALSE(Shown(form));
    Back();
    EXPECT_TRUE(Shown(form));
  }
  Back();
  EXPECT_FALSE(popup);
}

TEST_F(PopupsTest, HelpHasAsManyPagesAsTheOperatorSays) {
  SignInAsGuest();
  HelpPopupController::Open(HelpPopupController::Friends);
  Wait(1);
  EXPECT_EQ(Shown("indexMarkerContainer")->ChildCount(), 2u);
  EXPECT_TRUE(TextOf(*Shown("HelpPopupController"), "helpText").starts_with("Find friends"));
  Back();
  EXPECT_FALSE(Shown("HelpPopupController"));
}

TEST_F(PopupsTest, TheWayBackLeadsToTheScreenBelowElseHome) {
  world->scenes.exists = [](const std::string& name) { return !name.empty(); };
  world->scenes.build = [](const std::string& name, Object& root) {
    root.AddChild("content of " + name);
    if (name == "Shop") Templates::Create("GenericNavBarController", root);
  };
  world->scenes.Load("Deck");
  Wait(0.2);
  SceneLoader::LoadScene(*Shown("content of Deck"), "Shop");
  Wait(0.5);
  EXPECT_FALSE(Shown("content of Deck"));
  Back();
  EXPECT_TRUE(Shown("content of Deck"));
  EXPECT_FALSE(world->scenes.IsLoaded("Shop"));
  SceneLoader::LoadScene(*Shown("content of Deck"), "Shop");
  Wait(0.2);
  SceneLoader::LoadScene(*Shown("content of Shop"), "Pack");
  Wait(0.2);
  world->scenes.Unload("Pack");
  EXPECT_TRUE(Shown("content of Shop"));
  EXPECT_FALSE(Shown("content of Deck"));
  world->scenes.Unload("Shop");
  EXPECT_TRUE(Shown("content of Deck"));
  world->scenes.Load("Shop");
  Wait(0.5);
  Back();
  EXPECT_EQ(world->scenes.Active(), "HomeScreen");
}

TEST_F(PopupsTest, NothingOfACoveredScreenTakesTheBackKey) {
  world->scenes.exists = [](const std::string&) { return true; };
  world->scenes.build = [](const std::string& name, Object& root) {
    Templates::Create("GenericNavBarController", root.AddChild(name));
  };
  world->scenes.Load("Pack");
  world->scenes.Load("Deck", SceneMode::Add);
  Wait(0.5);
  Object& late = *world->Find("Pack");  // the way on appears only now
  late.SetActive(false);
  late.SetActive(true);
  Wait(0.5);
  Back();
  EXPECT_EQ(world->scenes.Active(), "Pack");
}

TEST_F(PopupsTest, ASearchWaitsForTheLastLetterAndClearsAtOnce) {
  auto& search = Make<SearchContainerController>("SearchContainerController");
  std::vector<std::string> asked;
  search.searched.Add([&](const std::string& text) { asked.push_back(text); });
  search.searchBar->SetText("wh");
  Wait(0.2);
  search.searchBar->SetText("whale");
  Wait(0.5);
  EXPECT_EQ(asked, std::vector<std::string>{"whale"});
  search.Clear();
  Wait(0.1);
  EXPECT_EQ(asked.back(), "");
  search.GetCountOfFilters = [] { return 3; };
  Wait(0.1);
  EXPECT_EQ(TextOf(*Shown("badge"), "badgeLabel"), "3");
}

}  // namespace
