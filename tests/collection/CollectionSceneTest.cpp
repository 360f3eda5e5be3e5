#include "collection/CollectionSceneController.h"

#include <gmock/gmock.h>

#include "app/AppStaticData.h"
#include "cards/lists/CardManagerRowCellView.h"
#include "cards/views/CardManagerView.h"
#include "collection/ReadyFusions.h"
#include "collection/viewer/InfoModalStatus.h"
#include "collection/viewer/ZoomedController.h"
#include "crafting/ingredients/FusionCardManagerRowCellView.h"
#include "crafting/ingredients/FusionMenuController.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "ui/GameScreenTest.h"
#include "ui/widgets/SearchContainerController.h"

namespace {

struct CollectionSceneTest : GameScreenTest {
  Ref<CollectionSceneController> screen;

  CollectionSceneTest() {
    CardSummaryManager::Instance()->RefreshCardSummary({});
    Open();
  }
  static CardModel Card(const char* code) { return DatabaseManager::GetCardModelWithCode(code); }
  void Open() {
    world->scenes.Load("CollectionScene");
    WaitUntil([&] {
      screen = world->Find<CollectionSceneController>();
      return screen && !screen->Lists().searchCardModels.empty();
    });
  }
  void Search(const std::string& text) {
    world->Find<SearchContainerController>()->searchBar->SetText(text);
    Wait(1);
  }
  std::string Shown() const {
    std::string codes;
    for (const CardModel& card : screen->Lists().searchCardModels) codes += card->code + " ";
    return codes;
  }
};

TEST_F(CollectionSceneTest, ShowsWhatThePlayerHasAndFindsCards) {
  const std::string all = Shown();
  EXPECT_TRUE(all.starts_with("CLOWNFISH SEAANEMONE ")) << all;
  Search("ostrich");
  EXPECT_EQ(Shown(), "OSTRICH ");
  screen->TabBarButtonPressed(1);
  Wait(1);
  EXPECT_EQ(Shown(), "");
  Search("");
  const size_t owned = CardSummaryManager::Instance()->GetOwnedCMIDs().size();
  EXPECT_EQ(screen->Lists().searchCardModels.size(), DatabaseManager::GetAllCards().size() - owned);
}

TEST_F(CollectionSceneTest, AnOpenListFollowsNewsOfTheCatalogue) {
  const std::string mine = Shown();
  world->scenes.Load("Gallery");
  Wait(0.5);
  DatabaseManager::DeleteAllCards();
  Open();
  EXPECT_EQ(Shown(), mine);
}

TEST_F(CollectionSceneTest, LastRequestWinsAndSurvivesHiding) {
  const std::string mine = Shown();
  for (const int tab : {2, 1, 0}) screen->TabBarButtonPressed(tab);
  world->Step(0.01);
  screen->object().SetActive(false);  // while the worker runs
  Wait(1);
  screen->object().SetActive(true);
  Wait(1);
  EXPECT_EQ(Shown(), mine);
}

TEST_F(CollectionSceneTest, AListCanBeScrolledWhileItIsReadAgainAndAgain) {
  auto* list = world->Find<ListView>();
  world->Find<SearchContainerController>()->searchBar->SetText("ostrich");
  for (int place = 0; place < 3000; place += 100) {
    screen->FetchCards(FetchCardStep::SEARCH_CARDS);
    world->Step(0.02);
    list->SetListPosition(static_cast<float>(place));
  }
  Wait(1);
  EXPECT_EQ(Shown(), "OSTRICH ");
}

TEST_F(CollectionSceneTest, ACardThatGoesUnderTheFingerIsStillTheOneThatOpens) {
  Wait(1);
  const Vec2 place = world->Find<CardManagerRowCellView>()->object().rect.WorldRect().Center();
  const CardModel card = Card("CLOWNFISH");
  Touch(InputEvent::Type::PointerDown, place);
  Own(card->id, 0);
  CardSummaryManager::Instance()->changed();
  Wait(1);
  Touch(InputEvent::Type::PointerUp, place);
  ASSERT_TRUE(world->Find<ZoomedController>());
  EXPECT_EQ(world->Find<ZoomedController>()->CurrentCard(), card);
}

TEST_F(CollectionSceneTest, FusionTabHasItsOwnRarities) {
  const std::string mine = Shown();
  screen->filterCriteraDictionary["POWER"] = {.criteriaEnum = Criteria::POWER, .values = {0, 1000}};
  screen->BottomTabBarButtonPressed(1);
  Wait(1);
  ASSERT_FALSE(screen->Lists().searchCardModels.empty());
  for (const CardModel& card : screen->Lists().searchCardModels) EXPECT_TRUE(card->IsFusion()) << card->code;
  screen->BottomTabBarButtonPressed(0);
  Wait(1);
  EXPECT_EQ(Shown(), mine);

  world->scenes.Load("Gallery");
  Wait(0.5);
  Open();
  EXPECT_EQ(screen->GetCountOfFilters(), 1) << "the player's own filters stay until the game ends";

  AppStaticData::Get().ForgetPlayer();
  player.reset();
  world->scenes.Load("Gallery");
  Wait(0.5);
  EXPECT_FALSE(AppStaticData::Get().collectionFilterCriteria) << "the next player begins without them";
}

TEST_F(CollectionSceneTest, AFusionThatBecomesReadyInItsTabIsNoNews) {
  const auto owned = CardSummaryManager::Instance();
  RWCardSummary& fusion = owned->cardSummary[Card("GREATBARRIERREEF")->id];
  screen->BottomTabBarButtonPressed(1);
  Wait(1);
  fusion.fusionHave = fusion.fusionNeed;
  EXPECT_EQ(ReadyFusions::UnseenCount(), 1);
  owned->changed();
  Wait(1);
  EXPECT_EQ(ReadyFusions::UnseenCount(), 0);
}

TEST_F(CollectionSceneTest, TheDecksLeadBackToTheCards) {
  world->Find<BottomTabBarController>()->ButtonPressedForIndex(2);
  Wait(1);
  EXPECT_EQ(world->scenes.Active(), "DecksScene");
  EXPECT_FALSE(screen->object().Find("mainCanvas")->ActiveSelf());
  world->scenes.Unload("DecksScene");
  Wait(1);
  ASSERT_TRUE(screen);
  EXPECT_TRUE(screen->object().Find("mainCanvas")->ActiveSelf());
  EXPECT_EQ(world->Find<BottomTabBarController>()->SelectedIndex(), 0);
}

TEST_F(CollectionSceneTest, TheViewerAndItsFusionAreThereAgainAfterAnotherScreen) {
  CardViewer::Open(screen->Lists().searchCardModels, Card("CLOWNFISH"));
  Wait(1);
  world->Find("fuseButton")->Get<Button>()->Click();
  Wait(1);
  const Ref<CardViewer> viewer = world->Find<CardViewer>();
  const Ref<FusionMenuController> fusion = world->Find<FusionMenuController>();
  ASSERT_TRUE(viewer && fusion);
  // A look at a card in space, a trade for an ingredient, the decks for a challenge.
  for (const char* scene : {"arExperience", "TradesSelectFriendScene", "DecksScene"}) {
    world->scenes.Load(scene, SceneMode::Add);
    Wait(1);
    EXPECT_FALSE(viewer->IsOpen() || fusion->IsOpen()) << scene;
    world->scenes.Unload(scene);
    Wait(1);
    EXPECT_TRUE(viewer->IsOpen() && fusion->IsOpen()) << scene;
  }
  world->backPressed();
  Wait(1);
  EXPECT_FALSE(fusion) << "it lies above the viewer";
  ASSERT_TRUE(viewer);
  world->scenes.Load("TradesSelectFriendScene", SceneMode::Add);
  Wait(1);
  world->scenes.Load("Gallery");
  Wait(1);
  EXPECT_FALSE(viewer);
}

TEST_F(CollectionSceneTest, ACardGrowsToFillTheZoomAreaAndGoesBack) {
  auto* cell = world->Find<CardManagerRowCellView>();
  Object& area = world->Root().AddChild("zoom");
  area.rect.Stretch();
  area.AddChild("place").rect.Stretch();
  area.SetActive(false);
  Object& card = cell->cardManager->object();
  const Rect before = card.rect.WorldRect();
  cell->ZoomCardOut();  // it is there already
  cell->zoomView = area;
  cell->ZoomCardIn();
  Wait(0.5);
  EXPECT_TRUE(area.ActiveSelf());
  EXPECT_EQ(card.rect.WorldRect(), area.rect.WorldRect());
  cell->ZoomCardOut();
  Wait(0.5);
  EXPECT_FALSE(area.ActiveSelf());
  EXPECT_NEAR(card.rect.WorldRect().x, before.x, 0.1);
  EXPECT_NEAR(card.rect.WorldRect().height, before.height, 0.1);
}

TEST_F(CollectionSceneTest, AMissingCardTellsHowToGetIt) {
  const std::pair<const char*, const char*> ways[] = {{"GREATBARRIERREEF", "Fuse it"},
                                                      {"DODO", "in an event"},
                                                      {"ROBOT", "Crafting"},
                                                      {"GOLD", "ranks"},
                                                      {"HONEYBEE", "Bring friends"}};
  for (const auto& [code, way] : ways) {
    auto& viewer = ZoomedController::Open({Card(code)}, Card(code));
    Wait(1);
    EXPECT_THAT(viewer.object().Find("countText")->Get<Text>()->GetText(), testing::HasSubstr(way)) << code;
  }
}

TEST_F(CollectionSceneTest, AFreeCopyIsTradedAwayAndAMissingCardTradedFor) {
  const CardModel card = Card("CLOWNFISH");
  for (const auto& [count, locked, offer] :
       {std::tuple(0, 0, "TRADE FOR"), std::tuple(2, 1, "TRADE AWAY"), std::tuple(1, 1, "")}) {
    auto& mine = CardSummaryManager::Instance()->cardSummary[card->id];
    mine.count = count;
    mine.count_locked = locked;
    const Object& button = *ZoomedController::Open({card}, card).object().Find("tradeButton");
    EXPECT_EQ(button.ActiveSelf() ? button.GetInChildren<Text>()->GetText() : "", offer);
  }
}

// Each ingredient's page offers them all again.
TEST_F(CollectionSceneTest, IngredientsDontPileUpViewers) {
  InfoModalStatus::SetState(InfoModalStatus::FusionIngredients, true);
  ZoomedController::Open(screen->Lists().searchCardModels, Card("CLOWNFISH"));
  for (const char* code : {"PARROTFISH", "GIANTCLAM", "CLEANERSHRIMP"}) {
    Wait(1);
    const auto cells =
        world->FindAll<ZoomedController>().back()->object().GetAllInChildren<FusionCardManagerRowCellView>();
    const auto cell =
        std::ranges::find(cells, Card(code), [](auto* one) { return one->cardManager->cardModel; });
    ASSERT_NE(cell, cells.end()) << code;
    (*cell)->CardPressed();
    EXPECT_EQ(world->FindAll<ZoomedController>().size(), 2);
    EXPECT_EQ(world->FindAll<ZoomedController>().back()->CurrentCard(), Card(code));
  }
}

TEST_F(CollectionSceneTest, IngredientsFollowWhatThePlayerHas) {
  InfoModalStatus::SetState(InfoModalStatus::FusionIngredients, true);
  const CardModel card = Card("CLOWNFISH");
  auto& viewer = ZoomedController::Open(screen->Lists().searchCardModels, card);
  Wait(1);
  const Object& cell = viewer.object().GetInChildren<FusionCardManagerRowCellView>()->object();
  const auto copies = [&] { return cell.Find("progressBarText")->Get<Text>()->GetText(); };
  const std::string before = copies();
  viewer.object().Find("favouriteButton")->Get<Toggle>()->SetOn(true);
  EXPECT_TRUE(cell.Find("favouriteObject")->ActiveSelf());
  host.Change([&] { host.ownership.ChangeCards(player->custId, card->id, {.count = 1}, host.Now()); });
  CardSummaryManager::Instance()->UpdateCardSummary({});
  Wait(1);
  EXPECT_NE(copies(), before);
}

TEST_F(CollectionSceneTest, ProtectingInTheViewerReachesTheOperator) {
  const auto owned = CardSummaryManager::Instance();
  const CardModel card = Card("CLOWNFISH");
  const int copies = owned->CardsOwnedForCardModel(card->id);
  ASSERT_GT(copies, 0);
  const int fusion = Card("GREATBARRIERREEF")->id, ingredients = owned->GetCardSummary(fusion)->fusionHave;

  auto& viewer = ZoomedController::Open(screen->Lists().searchCardModels, card);
  Wait(0.5);
  const auto press = [&](const char* toggle) {
    viewer.object().Find(toggle)->Get<Toggle>()->SetOn(!viewer.object().Find(toggle)->Get<Toggle>()->IsOn());
    Wait(1);
  };
  press("protectButton");
  press("favouriteButton");
  EXPECT_EQ(owned->ProtectedCountForCardModel(card->id), copies);
  EXPECT_LT(owned->GetCardSummary(fusion)->fusionHave, ingredients);
  owned->RefreshCardSummary({});
  Wait(1);
  EXPECT_EQ(owned->ProtectedCountForCardModel(card->id), copies);
  EXPECT_EQ(owned->UnlockedCountForCardModel(card->id), copies) << "protected isn't locked";
  EXPECT_EQ(player->favouriteCmids, std::vector{card->id});
  press("protectButton");
  press("favouriteButton");
  owned->RefreshCardSummary({});
  Wait(1);
  EXPECT_FALSE(owned->IsCardProtected(card->id));
  EXPECT_TRUE(player->favouriteCmids.empty());
}

}  // namespace
