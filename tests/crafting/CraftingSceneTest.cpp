#include "app/AppStaticData.h"
#include "app/Backend.h"
#include "cards/views/CardManagerView.h"
#include "crafting/CraftingBuildView.h"
#include "crafting/CraftingCardManagerRowCellView.h"
#include "crafting/CraftingConfirmPopup.h"
#include "crafting/CraftingShopPopup.h"
#include "crafting/formulas/CraftingRequests.h"
#include "crafting/formulas/Generators.h"
#include "crafting/ingredients/FusionMenuController.h"
#include "crafting/ingredients/ProtectedCardPopup.h"
#include "links/PushNotificationHandler.h"
#include "store/products/IAPManager.h"
#include "store/shop/ShopBuyPopupView.h"
#include "store/shop/ShopCellV2.h"
#include "ui/GameScreenTest.h"
#include "ui/overlay/ErrorView.h"

namespace {

struct CraftingSceneTest : GameScreenTest {
  Ref<CraftingBuildView> builder;
  CardSummaryManager* owned = CardSummaryManager::Instance();

  CraftingSceneTest() {
    owned->RefreshCardSummary({});
    world->scenes.Load("CraftingScene");
    Press("startButton");
    WaitUntil([&] {
      builder = world->Find<CraftingBuildView>();
      return builder && !builder->Lists().searchCardModels.empty();
    });
    Wait(1);
    Press("closeButton");  // of the explanation
  }
  bool CanMake() const { return world->Find("makeButton")->Get<Button>()->Interactable(); }
  const CardModel& Card(size_t index) const { return builder->Lists().searchCardModels[index]; }
  const std::vector<FusionContainer>& Slots() const { return player->Get<CraftingSlots>().containersList; }
};

TEST_F(CraftingSceneTest, NineSpareCardsAreCraftedAndClaimed) {
  world->Find("autoCompleteButton")->Get<Button>()->Click();
  EXPECT_FALSE(CanMake()) << "the answer is still to come";
  Wait(1);
  EXPECT_TRUE(CanMake());
  const int first = Card(0)->id;
  services->notifications.Ask();
  Press("makeButton");
  Wait(1);
  Press("doneButton");
  Wait(2);
  EXPECT_EQ(services->notifications.Scheduled().size(), 1u);
  PushNotificationHandler::ClearForLogout();
  Send<CraftingFusionContainersRequest>();  // as the next sign-in does
  Wait(1);
  EXPECT_EQ(services->notifications.Scheduled().size(), 1u);
  EXPECT_EQ(owned->UnlockedCountForCardModel(first), 2);
  ASSERT_TRUE(Slots().front().fusion);
  EXPECT_EQ(Slots().front().fusion->JobCopies().size(), 9u);
  EXPECT_FALSE(world->Find("claimButton"));

  world->clock.DriveByHand(Slots().front().fusion->dateReady);
  Wait(0.5);
  Press("claimButton");
  WaitUntil([&] { return world->scenes.Active() == "CraftingFusionCreationScene"; });
  EXPECT_EQ(owned->CardsOwnedForCardModel(first), 2);
  const auto* made = world->Find<CardManagerView>();
  WaitUntil([&] { return made->cardModel != nullptr; });
  EXPECT_EQ(made->cardModel->rarity, 1);
  EXPECT_TRUE(owned->IsCardOwned(made->cardModel->id));
}

TEST_F(CraftingSceneTest, OnASlowLineNoSlotIsOfferedTwiceAndNoCraftStoppedTwice) {
  Press("autoCompleteButton");
  Wait(1);
  Press("makeButton");
  Wait(1);
  services->network->faults = {.delay = 5, .only = "fusion/containers"};
  bool isTaken = false;
  builder->finished.Add([&] { isTaken = Slots().front().fusion.has_value(); });
  Press("doneButton");
  Wait(6);
  EXPECT_TRUE(isTaken);
  Press("cancelButton");
  Press("stopButton");
  Wait(1);
  EXPECT_FALSE(world->Find("cancelButton"));
  EXPECT_FALSE(Slots().front().fusion);
}

TEST_F(CraftingSceneTest, WhatNineCardsBecomeIsAskedAgainWhenNoAnswerCame) {
  services->network->faults = {.lostAnswers = 5, .only = "fusion/match"};
  Press("autoCompleteButton");
  Wait(200);  // until the game has given up
  Press("makeButton");
  Wait(1);
  Press("makeButton");
  Wait(1);
  EXPECT_TRUE(world->Find<CraftingConfirmPopup>());
}

TEST_F(CraftingSceneTest, WhatAFriendHasTakenIsNoLongerOffered) {
  Press("autoCompleteButton");
  Wait(1);
  Press("makeButton");  // and thinks about it
  const int first = Card(0)->id;
  EXPECT_GT(builder->CountOfSameCardInList(first), 0);
  host.Change([&] { host.ownership.ChangeCards(player->custId, first, {.count = -3}, host.Now()); });
  player->possessionsChanged();
  Wait(1);
  EXPECT_NE(Card(0)->id, first);
  EXPECT_EQ(builder->CountOfSameCardInList(first), 0);
  EXPECT_FALSE(CanMake());
  Press("doneButton");
  Wait(1);
  EXPECT_FALSE(Slots().front().fusion);
}

TEST_F(CraftingSceneTest, AHeldCardStaysLargeWhateverOthersDo) {
  const auto& cell = *world->Find<CraftingCardManagerRowCellView>();
  const Vec2 place = cell.object().rect.WorldRect().Center();
  const CardModel card = Card(0);
  Touch(InputEvent::Type::PointerDown, place);
  Wait(1);
  host.Change([&] { host.ownership.ChangeCards(player->custId, card->id, {.count = -3}, host.Now()); });
  player->possessionsChanged();
  Wait(1);
  EXPECT_TRUE(builder->zoomView->ActiveSelf());
  EXPECT_EQ(cell.cardManager->cardModel, card);
  Touch(InputEvent::Type::PointerUp, place);
  Wait(1);
  EXPECT_FALSE(builder->zoomView->ActiveSelf());
  EXPECT_NE(cell.cardManager->cardModel, card);
}

TEST_F(CraftingSceneTest, WhatAnotherDeviceCraftsTakesItsSlot) {
  std::vector<std::string> spare;
  for (const CardModel& card : builder->Lists().searchCardModels)
    if (spare.size() < 9) spare.push_back(card->code);
  AppStaticData::Get().publicVariables.remoteConfig = {{"requiredCraftingDuplicates", 1000}};
  Press("backButton");
  ASSERT_TRUE(world->Find("lockView"));
  ASSERT_FALSE(world->Find("runningButtons"));
  const auto match = Send<FusionMatchRequest>(spare);
  WaitUntil([&] { return match.Ready(); });
  const auto start = Send<CraftingFusionStartRequest>(match.Value()->answer.formulaId, spare, 0);
  WaitUntil([&] { return start.Ready(); });
  ASSERT_TRUE(start.Value()->succeeded);
  Send<CraftingFusionContainersRequest>();  // as after each change from elsewhere
  EXPECT_TRUE(Appears("runningButtons", 2));
  EXPECT_FALSE(world->Find("lockView")) << "it can be stopped, however few cards are left";
  EXPECT_EQ(services->notifications.Scheduled().size(), 1u);
  Send<CancelFusionRequest>(Slots().front().fusion->fusionId);
  Wait(1);
  Send<CraftingFusionContainersRequest>();
  Wait(1);
  EXPECT_TRUE(services->notifications.Scheduled().empty());
}

TEST_F(CraftingSceneTest, AnAnswerAboutOtherCardsDoesntCount) {
  Press("autoCompleteButton");
  builder->RemoveCardFromCraftingCardsList(Card(0)->id);
  Wait(1);
  EXPECT_FALSE(CanMake());
  const CardModel second = Card(1);
  for (int i = 0; i < 3; ++i) builder->AddCardToCraftingCardsList(second);
  EXPECT_EQ(builder->CountOfSameCardInList(second->id), 2) << "there is no tenth place";
  Wait(1);
  EXPECT_TRUE(CanMake());
}

TEST_F(CraftingSceneTest, ProtectedCardsAreLetGoOnlyWhenAsked) {
  const int kept = Card(0)->id;
  Send<ProtectAllCardRequest>(kept);
  Wait(1);
  auto* cell = world->Find<CraftingCardManagerRowCellView>();
  ASSERT_EQ(cell->cardManager->cardModel->id, kept);
  cell->CardPressed();
  EXPECT_EQ(builder->CountOfSameCardInList(kept), 0);
  builder->Release(kept);
  cell->CardPressed();
  EXPECT_EQ(builder->CountOfSameCardInList(kept), 1);
  Press("autoCompleteButton");
  Wait(1);
  Press("makeButton");
  Wait(1);
  Press("doneButton");
  Wait(1);
  const auto* question = world->Find<ProtectedCardPopup>();
  ASSERT_TRUE(question);
  EXPECT_EQ(owned->ProtectedCountForCardModel(kept), 3);
  question->object().Find("releaseButton")->Get<Button>()->Click();
  Wait(2);
  EXPECT_EQ(owned->ProtectedCountForCardModel(kept), 2) << "one copy was needed";
  EXPECT_TRUE(Slots().front().fusion);
}

TEST_F(CraftingSceneTest, WhatTheGameNeverHeardOfIsntLost) {
  NetworkFaults& faults = services->network->faults;
  faults.only = "fusion/";
  Press("autoCompleteButton");
  Wait(1);
  const auto make = [&] {
    Press("makeButton");
    Wait(1);
    Press("doneButton");
    Wait(200);  // until the game would give up
  };
  faults.lostAnswers = 5;
  make();
  EXPECT_EQ(faults.lostAnswers, 0);
  EXPECT_EQ(owned->UnlockedCountForCardModel(Card(0)->id), 2) << "the job has begun";
  make();
  ASSERT_TRUE(Slots().front().fusion);

  world->clock.DriveByHand(Slots().front().fusion->dateReady);
  Wait(0.5);
  faults.lostAnswers = 10;  // those of the claim, and of the slots that are looked at then
  Press("claimButton");
  Wait(400);  // until the game has given up
  EXPECT_EQ(faults.lostAnswers, 0);
  EXPECT_EQ(world->scenes.Active(), "CraftingScene");
  Press("claimButton");
  WaitUntil([&] { return world->scenes.Active() == "CraftingFusionCreationScene"; });
}

// Seeing the slots, the player knows what came of the craft. The same nine cards again are another one.
TEST_F(CraftingSceneTest, ALostAnswerSwallowsNoLaterCraft) {
  NetworkFaults& faults = services->network->faults;
  faults.only = "fusion/start";
  faults.lostAnswers = 5;
  Press("autoCompleteButton");
  Wait(1);
  Press("makeButton");
  Wait(1);
  Press("doneButton");
  Wait(200);
  EXPECT_FALSE(Backend::Current().unclearRequests.empty());
  Send<CraftingFusionContainersRequest>();
  Wait(2);
  EXPECT_TRUE(Slots().front().fusion);
  EXPECT_TRUE(Backend::Current().unclearRequests.empty());
}

TEST_F(CraftingSceneTest, AFusionWhoseClaimWasLostIsntMadeTwice) {
  constexpr int formula = 2;
  const auto& made = *host.catalogue->FindCard("FOODCHAIN");
  FusionMenuController::Open(formula);
  Wait(2);
  host.Change([&] {  // a friend has brought what was missing
    for (const auto& [code, copies] : made.madeBy->from)
      host.ownership.ChangeCards(player->custId, host.catalogue->FindCard(code)->id, {.count = 3 * copies},
                                 host.Now());
  });
  player->possessionsChanged();
  Wait(2);
  NetworkFaults& faults = services->network->faults;
  faults.only = "fusion/claim";
  faults.lostAnswers = 5;
  Press("fuseButton");
  Wait(200);  // until the game has given up
  EXPECT_EQ(faults.lostAnswers, 0);
  EXPECT_TRUE(owned->IsCardOwned(made.id));
  Press("fuseButton");
  WaitUntil([&] { return world->scenes.Active() == "FusionCreationScene"; });
  EXPECT_EQ(host.ownership.Cards(player->custId, made.id).count, 1);
}

TEST_F(CraftingSceneTest, AGeneratorThatIsNewInTheShopCanBeBought) {
  ASSERT_TRUE(player->Get<IAPManager>().products.empty());
  CanvasOverlay::Instance()->Open<CraftingShopPopup>("Crafting/CraftingShopPopup");
  ASSERT_TRUE(Appears("CraftingShopCell"));
  auto& offered = *world->Find<ShopCellV2>();
  offered.pressed(offered.shopProduct);
  Wait(1);
  EXPECT_TRUE(world->Find<ShopBuyPopupView>()->object().Find("buyButton")->Get<Button>()->Interactable());
}

// As when the account is deleted on another device.
TEST_F(CraftingSceneTest, NoQuestionOutlivesItsPlayer) {
  Press("autoCompleteButton");
  Wait(1);
  Press("makeButton");
  Wait(1);
  ASSERT_TRUE(world->Find<CraftingConfirmPopup>());
  CanvasOverlay::ShowErrorMessage("Your session has ended.");
  CustomerManager::Instance()->ClearForLogout();
  Wait(1);
  EXPECT_FALSE(world->Find<CraftingConfirmPopup>());
  EXPECT_TRUE(world->Find<ErrorView>());
}

}  // namespace

TEST(Crafting, TellsTheTimeOfAJob) {
  FusionMatchResponse match{
      .fuseTime = 400'000,
      .earlyCompletionCode = {{"6000", {.multiplier = 1}}, {"6001", {.multiplier = 0.5f}}}};
  EXPECT_EQ(Generators::ClockTime(match.CraftDuration(0)).Text(), "111:06:40");
  EXPECT_EQ(match.CraftDuration(6001), 200'000);
}

TEST(Crafting, PutsTheSlotsInOrder) {
  const auto container = [](const char* name, int64_t ready) {
    FusionContainer made{.name = name};
    if (ready) made.fusion = Fusion{.fusionId = static_cast<int>(*name), .dateReady = ready};
    return made;
  };
  CraftingSlots slots;
  slots.Take(
      {container("A", 7), container("B", 0), container("Free", 9), container("C", 5), container("D", 7)});
  const auto names = [&slots] {
    std::string all;
    for (const auto& each : slots.containersList) all += each.name + " ";
    return all;
  };
  EXPECT_EQ(names(), "Free C A D B ");
  EXPECT_EQ(slots.ReadyCount(7), 3);
  slots.Empty('C');
  EXPECT_EQ(names(), "Free A D C B ");
}

TEST(Crafting, KnowsWhatStandsBeforeAFusion) {
  PlayerWorld world;
  for (const int card : {1, 2, 3}) world.Own(card, 3);
  const auto needs = [](OrderedMap<int, FusionFormulaCardData> cards) {
    return FusionMenuController::NeedsOf({.card_model = std::move(cards)});
  };
  EXPECT_FALSE(needs({{1, {.protectedCount = 1, .available = 1, .required = 3}}}).enough);
  const auto kept = needs({{1, {.protectedCount = 2, .available = 1, .required = 2}}});
  EXPECT_TRUE(kept.enough);
  EXPECT_EQ(kept.protectedCopies.at(1), 1);
  EXPECT_TRUE(kept.lastCards.empty()) << "one copy stays";
  const auto last = needs({{2, {.available = 3, .required = 3}}, {3, {.available = 3, .required = 2}}});
  EXPECT_TRUE(last.protectedCopies.empty());
  EXPECT_EQ(last.lastCards, std::vector{2});
}
