#include "trading/builder/TradeBuildingScene.h"

#include "app/LocalisationManager.h"
#include "cards/decks/DeckFirebaseManager.h"
#include "cards/ownership/CardSummaryManager.h"
#include "cards/ownership/OwnershipRequests.h"
#include "cards/views/CardManagerView.h"
#include "settings/SettingsScreenController.h"
#include "store/adverts/IAdHandler.h"
#include "trading/TradePopups.h"
#include "trading/builder/TradeCardManagerRowCellView.h"
#include "trading/builder/TradeSelectFriend.h"
#include "trading/summary/TradeSummaryView.h"
#include "ui/GameScreenTest.h"

namespace {

struct TradeBuildingSceneTest : GameScreenTest {
  Ref<TradeBuildingScene> builder;
  CardSummaryManager* owned = CardSummaryManager::Instance();

  TradeBuildingSceneTest() {
    owned->RefreshCardSummary({});
    TradeBuildingScene::Open({.nickname = "TideTurner", .custId = "1001"}, {}, {});
    WaitUntil([&] { return (builder = world->Find<TradeBuildingScene>()) && HasCards(); });
    Wait(1);
  }
  bool HasCards() const { return !builder->Lists().searchCardModels.empty(); }
  TradeCardManagerRowCellView& FirstCell() const { return *world->Find<TradeCardManagerRowCellView>(); }
  int FirstCard() const { return FirstCell().cardManager->cardModel->id; }
  bool CanGoOn() const { return world->Find("nextButton")->Get<Button>()->Interactable(); }
};

TEST_F(TradeBuildingSceneTest, OffersOnlyWhatBothCanGive) {
  for (const CardModel& card : builder->Lists().searchCardModels) EXPECT_FALSE(owned->IsCardOwned(card->id));
  EXPECT_TRUE(FirstCell().cardManager->needTag->ActiveSelf());
  EXPECT_FALSE(CanGoOn());
  const int wanted = FirstCard(), copies = builder->TheirCopies(wanted).c;
  for (int i = 0; i < 5; ++i) FirstCell().CardPressed();
  EXPECT_EQ(builder->Chosen(wanted), copies);
  Press("nextButton");
  Wait(1);
  EXPECT_FALSE(CanGoOn()) << "a present can't be asked for";

  const int kept = FirstCard();
  EXPECT_TRUE(owned->IsCardOwned(kept));
  EXPECT_EQ(builder->TheirCopies(kept).c, 0);
  Send<ProtectAllCardRequest>(kept);
  Wait(1);
  FirstCell().CardPressed();
  EXPECT_EQ(builder->Chosen(kept), 0) << "protected";
  builder->Release(kept);
  FirstCell().CardPressed();
  EXPECT_EQ(builder->Chosen(kept), 1);

  // There and back, nothing is forgotten.
  world->Find<TabBarController>()->ButtonTwoPressed();
  Press("bottomBarBackButton");
  Wait(1);
  EXPECT_EQ(builder->Chosen(wanted), copies);
  EXPECT_EQ(builder->selectedTabIndex, 1);
  world->Find("nextButton")->Get<Button>()->Click();
  Press("nextButton");
  EXPECT_FALSE(world->Find<TradeSummaryView>()) << "who taps twice has seen one step only";
  Wait(1);
  EXPECT_EQ(builder->Chosen(kept), 1);
  Press("nextButton");
  EXPECT_TRUE(world->Find<TradeSummaryView>());

  // What goes while the player looks it over leaves the offer.
  Own(kept, 0);
  owned->changed();
  for (int shown = 0; shown < 2; ++shown) {  // and what explains it
    Wait(1);
    world->backPressed();
  }
  Wait(1);
  Press("nextButton");
  EXPECT_EQ(builder->Chosen(kept), 0);
  EXPECT_FALSE(world->Find<TradeSummaryView>());
}

TEST_F(TradeBuildingSceneTest, WhatWaitsOnTheScreenBelowDoesntComeBackOverTheTrade) {
  Open("CollectionScene");
  SettingsScreenController::Open();
  Wait(1);
  world->scenes.Load("TradesSelectFriendScene", SceneMode::Add);
  Wait(1);
  world->Find<TradeSelectFriend>()->FriendSelectedForTrade({.nickname = "TideTurner", .custId = "1001"});
  Wait(1);
  EXPECT_EQ(world->scenes.Count(), 2u);
  EXPECT_FALSE(world->Find<SettingsScreenController>());
  world->scenes.Unload("TradeBuildingScene");
  Wait(1);
  EXPECT_TRUE(world->Find<SettingsScreenController>());
}

TEST_F(TradeBuildingSceneTest, OfACardThatIsProtectedNoCopyCanBeHad) {
  const int wanted = FirstCard();
  host.Change([&] {
    const int copies = host.ownership.Cards("1001", wanted).count;
    host.ownership.ChangeCards("1001", wanted, {.count = 3 - copies, .locked = 1, .protectedCopies = 1},
                               host.Now());
  });
  builder->Setup();
  Wait(1);
  FirstCell().CardPressed();
  EXPECT_EQ(builder->Chosen(wanted), 0);
  builder->AddCard(wanted, {});
  FirstCell().object().Find("plusButton")->Get<Button>()->Click();
  EXPECT_EQ(builder->Chosen(wanted), 1) << "nor one more than they offer on the board";
}

TEST_F(TradeBuildingSceneTest, IsLeftAtOnceAlsoWithChosenCards) {
  FirstCell().CardPressed();
  Press("bottomBarBackButton");
  Wait(1);
  EXPECT_FALSE(builder);
}

TEST_F(TradeBuildingSceneTest, WarnsOfLastCopiesUnlessTheyComeBackInTheSameTrade) {
  const int card = FirstCard();
  Own(card);
  for (const bool comesBack : {true, false}) {
    const Answer<bool> mayGo;
    builder->StartRoutine(
        TradePopups::AskToGive({card}, comesBack ? TradeCards{card} : TradeCards{}, true, mayGo));
    Wait(1);
    EXPECT_EQ(mayGo.Ready(), comesBack);
    EXPECT_EQ(world->Find("BasicPopupController") != nullptr, !comesBack);
  }
}

TEST_F(TradeBuildingSceneTest, OfLastCopiesItNamesThoseThatADeckNeeds) {
  const CardModel spare = builder->Lists().searchCardModels[0], played = builder->Lists().searchCardModels[1];
  for (const CardModel& card : {spare, played}) Own(card->id);
  DeckFirebaseManager::Node().Push().Set({{"name", "Reef"}, {"cards", {played->id}}});
  LocalisationManager::Get().ReadStrings(host.texts.Strings());
  builder->StartRoutine(TradePopups::AskToGive({spare->id, played->id}, {}, true, {}));
  ASSERT_TRUE(Appears("BasicPopupController"));
  const std::string text = world->Find("messageLabel")->Get<Text>()->GetText();
  EXPECT_NE(text.find(spare->name + " and " + played->name), text.npos) << text;
  EXPECT_NE(text.find("needs: " + played->name + "."), text.npos) << text;
}

TEST_F(TradeBuildingSceneTest, TradesAreExplainedUntilTheyAreUnderstood) {
  const auto explains = [&] {
    TradeSummaryView::ShowOffer({.other = {.nickname = "TideTurner", .custId = "1001"}}, {});
    Wait(1);
    return world->Find("dontShowButton") != nullptr;
  };
  for (const char* button : {"closeButton", "dontShowButton"}) {
    ASSERT_TRUE(explains());
    Press(button);
    Wait(1);
  }
  EXPECT_FALSE(explains());
}

TEST_F(TradeBuildingSceneTest, AnOfferWithoutATokenGoesOutOnceAnAdvertHasPaidIt) {
  const std::string& me = player->custId;
  host.Change([&] {
    host.customers.GainXp(me, 1'000'000, host.Now());
    host.standings.Count(me, Channel::League, true, 1000, host.Now());
    host.store.Run(R"(INSERT INTO account (uid, verified, created) VALUES (?, 1, 0)
                      ON CONFLICT DO UPDATE SET verified = 1)",
                   host.customers.UidOf(me));
    host.customers.Charge(me, "3000", host.customers.Balance(me, "3000"));
  });
  player->tradeTokens = 1;  // as the game believes
  constexpr int clownfish = 1101;
  auto& summary = TradeSummaryView::ShowOffer(
      {.other = {.nickname = "TideTurner", .custId = "1001"}, .gets = {FirstCard()}, .gives = {clownfish}},
      {});
  Press("dontShowButton");
  summary.object().Find("twoButtonRow")->SetActive(true);  // also for a guest
  Press("sendButton");
  ASSERT_TRUE(Appears("limitText"));
  EXPECT_TRUE(host.trades.OpenBy(me).empty());
  host.Change([&] { host.customers.Pay(me, "3000", 1); });
  IAdHandler::Current().AdCurrencyUpdated();
  Wait(1);
  EXPECT_EQ(host.trades.OpenBy(me).size(), 1u);
}

}  // namespace
