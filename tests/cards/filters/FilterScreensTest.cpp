#include "cards/filters/AlbumAndCollectionsFilterPopup.h"
#include "cards/filters/FilterOption.h"
#include "cards/filters/FilterPopup.h"
#include "cards/filters/FilterSaveView.h"
#include "cards/filters/FilterSavedCollectionsController.h"
#include "cards/filters/FilterViewController.h"
#include "cards/filters/FiltersContainerPanel.h"
#include "cards/filters/PowerEnergyFilterPopup.h"
#include "collection/PlayerWorld.h"
#include "engine/ui/Button.h"
#include "engine/ui/RangeSlider.h"
#include "engine/ui/Templates.h"
#include "engine/ui/TextField.h"

namespace {

struct ShownList : Component, FilteredList {
  int fetched = 0;
  void FiltersChanged() override { ++fetched; }
  std::string Criteria() const {
    std::string names;
    for (const auto& [name, criterion] : filterCriteraDictionary) {
      names += (names.empty() ? "" : " ") + name;
      for (const int value : criterion.values) names += ":" + std::to_string(value);
    }
    return names;
  }
};

struct FilterScreensTest : testing::Test, PlayerWorld {
  FilterScreensTest() {
    Own(7, 2);
    Own(8, 1, 1);
  }
  ShownList& list = world->Root().AddChild("list").Add<ShownList>();
  Ref<FilterViewController> panel;
  void Open() {
    panel = FilterViewController::Open(list);
    Wait(0.5);
  }
  void Press(const char* name) {
    Object* object = world->Find(name);
    ASSERT_TRUE(object) << name;
    object->Get<Button>()->Click();
  }
  template <class T>
  T& Popup() {
    return *CanvasOverlay::Instance()->object().GetInChildren<T>();
  }
  void Choose(const char* row, std::initializer_list<int> options) {
    Press(row);
    auto& popup = Popup<FilterPopup>();
    for (const int option : options) popup.buttonsList[static_cast<size_t>(option)]->Click();
    popup.DoneButtonPressed();
    Wait(1);
  }
};

TEST_F(FilterScreensTest, ChoicesAreTheListsOwnAtOnceAndShownWhenThePanelCloses) {
  Open();
  Press("duplicatesButton");
  EXPECT_EQ(list.Criteria(), "DUPLICATES:7");
  Press("duplicatesButton");
  EXPECT_EQ(list.Criteria(), "NO_DUPLICATES:7");
  Press("duplicatesButton");
  EXPECT_EQ(list.Criteria(), "");

  Press("ownedButton");
  Choose("rarityButton", {4, 2});
  EXPECT_EQ(list.Criteria(), "RARITY:2:4");  // a first choice is about all cards
  Press("ownedButton");
  Choose("rarityButton", {4});
  EXPECT_EQ(list.Criteria(), "OWNED:8:7 RARITY:2");
  Choose("abilitiesButton", {2, 0, 3, 4});
  EXPECT_EQ(list.Criteria(), "RARITY:2 ABILITY:3:4");
  Choose("abilityDurationButton", {0, 1, 2});
  EXPECT_EQ(list.Criteria(), "RARITY:2 ABILITY:3:4 ABILITY_DURATION:1:2");

  using Sort = FilteredList::SortCondition;
  for (const auto& [sort, ascending] :
       {std::pair{Sort::NAME, true}, {Sort::NAME, false}, {Sort::ID, false}}) {
    Press("nameSortButton");
    EXPECT_EQ(list.currentSortingCondition, sort);
    EXPECT_EQ(list.ascending, ascending);
  }
  Press("powerSortButton");
  EXPECT_FALSE(list.ascending);

  EXPECT_EQ(list.fetched, 0);
  Press("applyButton");
  Wait(0.5);
  EXPECT_EQ(list.fetched, 1);
  EXPECT_FALSE(panel);

  list.filterCriteraDictionary["CMID"] = {Criteria::CMID, {1}};
  list.filterCriteraDictionary["RARITY"].permanent = true;
  EXPECT_EQ(list.GetCountOfFilters(), 2);
  Open();
  EXPECT_FALSE(world->Find("rarityButton"));
  Press("clearAllButton");
  EXPECT_EQ(list.Criteria(), "RARITY:2 CMID:1");
  EXPECT_EQ(list.currentSortingCondition, Sort::ID);
}

TEST_F(FilterScreensTest, RangesAreDraggedOrTyped) {
  Open();
  Press("powerButton");
  Object& popup = Popup<PowerEnergyFilterPopup>().object();
  auto* slider = popup.GetInChildren<RangeSlider>();
  slider->SetValues(20, 100);
  EXPECT_EQ(popup.Find("maxInputField")->Get<TextField>()->GetText(), "");
  popup.Find("maxInputField")->Get<TextField>()->SetText("2");  // on the way to 25
  popup.Find("maxInputField")->Get<TextField>()->SetText("25");
  EXPECT_EQ(slider->High(), 25);
  popup.Find("maxInputField")->Get<TextField>()->SetText("5");  // less than the other one
  EXPECT_EQ(popup.Find("maxInputField")->Get<TextField>()->GetText(), "20");
  popup.Find("maxInputField")->Get<TextField>()->SetText("");
  popup.Find("doneButton")->Get<Button>()->Click();
  EXPECT_EQ(list.Criteria(), "POWER:20:1000");
  Wait(1);
  Press("powerButton");
  Press("resetButton");
  Press("doneButton");
  EXPECT_EQ(list.Criteria(), "");
}

TEST_F(FilterScreensTest, AlbumsOfferTheirCollections) {
  Open();
  Press("albumAndCollectionsButton");
  auto* popup = &Popup<AlbumAndCollectionsFilterPopup>();
  const auto album = [&](size_t position) {
    popup->object().Find("albums")->Child(position).Get<Button>()->Click();
  };
  const auto offered = [&] { return popup->GetNumberOfCells(*popup->object().GetInChildren<ListView>()); };
  const int all = offered();
  album(0);
  EXPECT_LT(offered(), all);
  popup->CollectionCellPressed(11);
  album(1);  // other albums, other collections
  EXPECT_FALSE(popup->IsSelected(11));
  Press("doneButton");
  EXPECT_EQ(list.Criteria(), "CATEGORY:0:1");
  Wait(1);

  Press("albumAndCollectionsButton");
  popup = &Popup<AlbumAndCollectionsFilterPopup>();
  EXPECT_TRUE(popup->IsSelected(1));
  popup->CollectionCellPressed(21);
  Press("doneButton");
  EXPECT_EQ(list.Criteria(), "COLLECTION:0:1:21");
}

TEST_F(FilterScreensTest, AChipTakesAwayWhatItNames) {
  auto& chips = Templates::Create<FiltersContainerPanel>("Filtering/FiltersContainerPanel", world->Root());
  const auto tabs = [&] { return chips.object().GetAllInChildren<CollectionFilterTab>(); };
  list.filterCriteraDictionary["CATEGORY"] = {Criteria::CATEGORY, {0, 9}};
  list.filterCriteraDictionary["CMID"] = {Criteria::CMID, {1}};
  list.currentSortingCondition = FilteredList::SortCondition::POWER;
  chips.Show(list);
  ASSERT_EQ(tabs().size(), 3);  // the league, the album, the order
  tabs()[0]->object().Get<Button>()->Click();
  EXPECT_EQ(list.Criteria(), "CATEGORY:0 CMID:1");
  list.filterCriteraDictionary["CATEGORY"].values = {0, 9};
  tabs()[1]->object().Get<Button>()->Click();
  EXPECT_EQ(list.Criteria(), "CATEGORY:9 CMID:1");
  tabs()[2]->object().Get<Button>()->Click();
  EXPECT_EQ(list.currentSortingCondition, FilteredList::SortCondition::ID);
  EXPECT_EQ(list.fetched, 3);
  Wait(0.1);
  chips.Show(list);
  ASSERT_EQ(tabs().size(), 1);
  tabs()[0]->object().Get<Button>()->Click();
  EXPECT_EQ(list.Criteria(), "CMID:1");
  chips.Show(list);
  EXPECT_FALSE(chips.object().ActiveSelf());
}

TEST_F(FilterScreensTest, SavedFiltersComeBack) {
  list.filterCriteraDictionary["RARITY"] = {Criteria::RARITY, {2, 3}};
  list.filterCriteraDictionary["OWNED"] = {Criteria::OWNED, {}};
  list.filterCriteraDictionary["CMID"] = {Criteria::CMID, {1}};
  Open();
  Press("saveButton");
  EXPECT_FALSE(Popup<FilterSaveView>().object().Find("savedButton")->Get<Button>()->Interactable());
  Popup<FilterSaveView>().object().Find("inputField")->Get<TextField>()->SetText("My \"best\"");
  Popup<FilterSaveView>().object().Find("savedButton")->Get<Button>()->Click();
  Wait(1);

  Press("clearAllButton");
  Press("powerSortButton");
  Press("savedButton");
  Wait(1);
  auto* cell = Popup<FilterSavedCollectionsController>().object().GetInChildren<FilterCollectionCellView>();
  ASSERT_TRUE(cell);
  cell->object().GetInChildren<Button>()->Click();
  Wait(1);
  EXPECT_EQ(list.Criteria(), "CMID:1 RARITY:2:3 OWNED:0");
  EXPECT_EQ(list.fetched, 1);

  Open();
  Press("savedButton");
  Wait(1);
  cell = Popup<FilterSavedCollectionsController>().object().GetInChildren<FilterCollectionCellView>();
  cell->object().Find("deleteButton")->Get<Button>()->Click();
  Wait(1);
  EXPECT_EQ(
      Popup<FilterSavedCollectionsController>().GetNumberOfCells(*cell->object().GetInParent<ListView>()), 0);
}

TEST_F(FilterScreensTest, AFilterThatWasGivenUpIsNotSavedLater) {
  list.filterCriteraDictionary["RARITY"] = {Criteria::RARITY, {2}};
  Open();
  Press("saveButton");
  Object& view = Popup<FilterSaveView>().object();
  view.Find("inputField")->Get<TextField>()->SetText("Fish");
  services->network->faults.offline = true;
  view.Find("savedButton")->Get<Button>()->Click();
  Wait(1);
  Press("leaveButton");
  Wait(1);
  Press("doneButton");  // of the word that it wasn't saved
  Wait(1);
  view.Find("cancelButton")->Get<Button>()->Click();
  Wait(1);

  Press("savedButton");
  Wait(20);
  ASSERT_TRUE(world->Find("wayOnButton")) << "nobody knows what is saved";
  services->network->faults = {};
  Press("wayOnButton");
  Wait(3);
  EXPECT_FALSE(world->Find("wayOnButton"));
  EXPECT_FALSE(Popup<FilterSavedCollectionsController>().object().GetInChildren<FilterCollectionCellView>());
}

}  // namespace
