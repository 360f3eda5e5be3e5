#include "trading/summary/TradeSummaryView.h"

#include "account/CreateAccountPopup.h"
#include "app/AppStaticData.h"
#include "app/LocalisationManager.h"
#include "app/SceneVariableManager.h"
#include "cards/ownership/CardSummaryManager.h"
#include "engine/ui/TextField.h"
#include "onboarding/tutorials/OnboardingTutorialPopup.h"
#include "social/alerts/AlertsManager.h"
#include "social/friends/FriendRequests.h"
#include "trading/TradeRequests.h"
#include "trading/builder/TradeBuildingScene.h"
#include "trading/lists/TradesController.h"
#include "ui/GameScreenTest.h"

namespace {

// Trades over a slow line, with somebody who acts meanwhile.
struct TradeSummaryTest : GameScreenTest {
  const std::string& me = player->custId;
  std::string ben;
  std::vector<int> common, legendary;  // cards of which both have copies
  NetworkFaults& faults = services->network->faults;

  TradeSummaryTest() {
    for (const auto& card : host.catalogue->Cards())
      if (!card->withdrawn && card->tier % 3 == 0) (card->tier ? legendary : common).push_back(card->id);
    host.Change([&] {
      ben = host.customers.Enter("ben", host.Now());
      host.store.Run(R"(INSERT INTO account (uid, verified, created) VALUES (?, 1, 0)
                        ON CONFLICT DO UPDATE SET verified = 1)",
                     host.customers.UidOf(me));
      for (const std::string& customer : {me, ben}) {
        host.customers.GainXp(customer, 1'000'000, host.Now());
        host.standings.Count(customer, Channel::League, false, 1000, host.Now());
        for (const auto& cards : {common, legendary})
          for (size_t i = 0; i < 4; ++i)
            host.ownership.ChangeCards(customer, cards[i], {.count = 5}, host.Now());
      }
    });
    CardSummaryManager::Instance()->RefreshCardSummary({});
    Wait(1);
    player->tradeTokens = 5;
    Understand();
  }
  void Understand() {
    TradeSummaryView::ShowOffer({.other = {.nickname = "Ben", .custId = ben}}, {});
    Press("dontShowButton");
    Wait(1);
    world->Find<TradeSummaryView>()->object().Destroy();
    Wait(0.1);
  }
  std::vector<int> Four() const { return {legendary.begin(), legendary.begin() + 4}; }
  // Four for one: bad for the player.
  std::string OfferOfBen() {
    std::string id;
    host.Change([&] { id = host.trades.Offer({ben, me, {common[0]}, Four()}, "", host.Now()); });
    return id;
  }
  TradeSummaryView& MyOffer() {
    auto& summary = TradeSummaryView::ShowOffer(
        {.other = {.nickname = "Ben", .custId = ben}, .gets = {common[1]}, .gives = {common[0]}}, {});
    Wait(0.1);
    summary.object().Find("twoButtonRow")->SetActive(true);  // also for a guest
    return summary;
  }
  // Guests see no buttons, so that they are pressed from here.
  void Touch(const char* row, const char* button) {
    Object& summary = world->Find<TradeSummaryView>()->object();
    WaitUntil([&] { return summary.Find("balanceMeter")->ActiveInHierarchy(); });
    summary.Find(row)->SetActive(true);
    summary.Find(button)->Get<Button>()->Click();
  }
  size_t Sent() const { return host.trades.OpenBy(me).size(); }
  bool Shows(const std::string& words) const {
    for (const Text* text : world->Root().GetAllInChildren<Text>())
      if (text->object().ActiveInHierarchy() && text->GetText().find(words) != std::string::npos) return true;
    return false;
  }
};

TEST_F(TradeSummaryTest, NoBadOfferIsAcceptedUnwarnedHoweverSlowTheLine) {
  const std::string offer = OfferOfBen();
  faults.delay = 3;
  TradeSummaryView::Show(offer);
  Touch("threeButtonRow", "acceptButton");
  Wait(0.5);
  EXPECT_TRUE(Shows("Is this fair?")) << "the offer has brought its verdict";
  Press("closeButton");
  Wait(10);
  EXPECT_EQ(host.trades.OpenFor(me).size(), 1u);
}

TEST_F(TradeSummaryTest, AnOfferWaitsForItsVerdictAndWithoutOneIsNotSent) {
  faults.delay = 1000;  // none comes
  faults.only = "tradeIndex";
  MyOffer();
  Touch("twoButtonRow", "sendButton");
  Wait(170);
  EXPECT_EQ(Sent(), 0u);
  faults.delay = 3;
  Touch("twoButtonRow", "sendButton");
  Wait(1);
  EXPECT_EQ(Sent(), 0u);
  Wait(5);
  EXPECT_EQ(Sent(), 1u) << "one touch is enough";
}

TEST_F(TradeSummaryTest, AnOfferCanBeAcceptedOnceTradingIsUnlockedFromIt) {
  player->custProfile.level = AppStaticData::Get().tradeUnlockLevel();
  player->casualGamesPlayed = 2;
  TradeSummaryView::Show(OfferOfBen());
  ASSERT_TRUE(Appears("unlockRow"));
  CreateAccountPopup::Open();  // from what tells how to unlock it
  Press("googleButton");
  ASSERT_TRUE(Appears("nameField"));
  world->Find("nameField")->Get<TextField>()->SetText("Ada");
  world->Find("namesPage")->GetAllInChildren<Button>().back()->Click();
  EXPECT_TRUE(Appears("acceptButton"));
}

TEST_F(TradeSummaryTest, WhatTheOtherPlayerNoLongerGivesLeavesTheOffer) {
  TradeBuildingScene::Open({.nickname = "Ben", .custId = ben}, {common[1]}, {common[0]});
  for (int step = 0; step < 2; ++step) {
    Wait(2);
    Press("nextButton");
  }
  ASSERT_TRUE(world->Find<TradeSummaryView>());
  const int copies = host.ownership.Cards(ben, common[1]).count;
  host.Change([&] {
    host.ownership.ChangeCards(ben, common[1], {.locked = copies, .protectedCopies = copies}, host.Now());
  });
  Touch("twoButtonRow", "sendButton");
  Wait(3);
  EXPECT_FALSE(world->Find<TradeSummaryView>());
  EXPECT_EQ(world->Find<TradeBuildingScene>()->Chosen(common[1]), 0);
  EXPECT_EQ(CanvasOverlay::Instance()->object().GetAllInChildren<Popup>(false).size(), 1u) << "said once";
}

TEST_F(TradeSummaryTest, WhatWasTradedStaysInTheListAlsoOnceTheOtherIsBlocked) {
  const std::string offer = OfferOfBen();
  host.Change([&] { host.trades.Reject(offer, me, 0, host.Now()); });
  player->Get<BlockedUsers>().users = {{.blocked = std::stoll(ben), .nickname = "Ben"}};
  AppStaticData::Get().sceneTab = TradesController::OwnTrades;
  Open("TradesScene");
  world->Find<TradesController>()->TabBarButtonPressed(TradesController::Completed);
  EXPECT_TRUE(Appears("TradeCell"));
}

TEST_F(TradeSummaryTest, ARefusedOfferLeavesTheListAtOnce) {
  OfferOfBen();
  AppStaticData::Get().sceneTab = TradesController::OwnTrades;
  Open("TradesScene");
  ASSERT_TRUE(Appears("TradeCell"));
  Press("whole");
  faults = {.delay = 5, .only = "offersReceived"};
  world->Find<TradesController>()->TabBarButtonPressed(TradesController::Received);
  Touch("threeButtonRow", "rejectButton");
  Press("skipButton");
  EXPECT_FALSE(world->Find<TradeSummaryView>());
  EXPECT_FALSE(Appears("TradeCell", 10)) << "nor does it come back with an answer that is older";
}

TEST_F(TradeSummaryTest, NewOffersComeFirstUnlessTheTradingPostIsAskedFor) {
  player->Get<AlertsManager>().GetAlerts();
  OfferOfBen();
  WaitUntil([&] { return !player->Get<AlertsManager>().UnreadOffers().empty(); });
  AppStaticData::Get().sceneTab = TradesController::Board;
  Open("TradesScene");
  EXPECT_FALSE(Appears("TradeCell", 2));
  Open("TradesScene");
  EXPECT_TRUE(Appears("TradeCell"));
}

TEST_F(TradeSummaryTest, WhatABlockedPlayerWasOfferedLeavesTheList) {
  host.Change([&] { host.trades.Offer({me, ben, {common[0]}, {common[1]}}, "", host.Now()); });
  AppStaticData::Get().sceneTab = TradesController::OwnTrades;
  Open("TradesScene");
  world->Find<TradesController>()->TabBarButtonPressed(TradesController::Sent);
  ASSERT_TRUE(Appears("TradeCell"));
  Send<BlockUserRequest>(TQBlockedUser{.blocked = std::stoll(ben)});
  Wait(2);
  EXPECT_FALSE(world->Find("TradeCell"));
}

TEST_F(TradeSummaryTest, ACardIsStillWantedThoughNobodyKnowsWhoOwnsIt) {
  host.Change([&] { host.store.Run("INSERT INTO follow VALUES (?1, ?2, 0), (?2, ?1, 0)", me, ben); });
  player->Get<SceneVariableManager>().CrossSceneWantCardModels = {legendary[0]};
  faults = {.lostAnswers = 100, .only = "cardModelSearch"};
  Open("TradesSelectFriendScene");
  ASSERT_TRUE(Appears("TradeFriendsCell"));
  world->Find("TradeFriendsCell")->GetInChildren<Button>()->Click();
  WaitUntil([&] { return world->Find<TradeBuildingScene>() != nullptr; });
  Wait(2);
  EXPECT_EQ(world->Find<TradeBuildingScene>()->Chosen(legendary[0]), 1);
}

TEST_F(TradeSummaryTest, ATradeWhoseAnswerWasLostChangesTheCountsAllTheSame) {
  std::string offer;
  host.Change([&] { offer = host.trades.Offer({ben, me, {common[0]}, {common[1]}}, "", host.Now()); });
  const int before = CardSummaryManager::Instance()->CardsOwnedForCardModel(common[0]);
  TradeSummaryView::Show(offer);
  Touch("threeButtonRow", "acceptButton");
  faults = {.lostAnswers = 5, .only = "/accept"};
  Press("skipButton");
  Wait(20);
  EXPECT_EQ(CardSummaryManager::Instance()->CardsOwnedForCardModel(common[0]), before + 1);
}

TEST_F(TradeSummaryTest, ANewDaysTokensAreFoundWhenTheyAreNeeded) {
  MyOffer();
  Wait(1);
  player->tradeTokens = 0;  // as the game knew yesterday
  Touch("twoButtonRow", "sendButton");
  Wait(2);
  EXPECT_EQ(Sent(), 1u);
}

TEST_F(TradeSummaryTest, AnOfferWhoseAnswerWasLostGoesOutOnceAndTheNextOneIsNew) {
  MyOffer();
  Wait(1);
  faults.lostAnswers = 5;
  faults.only = "trades/listings/direct/";
  Touch("twoButtonRow", "sendButton");
  Wait(30);
  ASSERT_EQ(faults.lostAnswers, 0);
  EXPECT_FALSE(Shows("has been sent"));
  player->tradeTokens = 0;  // it has cost the last one
  Touch("twoButtonRow", "sendButton");
  Wait(2);
  EXPECT_TRUE(Shows("has been sent"));
  EXPECT_EQ(Sent(), 1u);

  // The same once more, after the player has seen what became of it.
  host.Change([&] { host.trades.Reject(host.trades.OpenBy(me)[0].id, ben, 0, host.Now()); });
  faults.lostAnswers = 5;
  const auto again = [&] {
    Send<CreateTradeRequest>(TradeCards{common[0]}, TradeCards{common[1]}, ben, "");
    Wait(30);
  };
  again();
  EXPECT_EQ(Sent(), 1u);
  host.Change([&] { host.trades.Reject(host.trades.OpenBy(me)[0].id, ben, 0, host.Now()); });
  Send<GetOffersRequest>("offersMade");
  Wait(1);
  again();
  EXPECT_EQ(Sent(), 1u);
}

TEST_F(TradeSummaryTest, AnOfferThatWasGivenUpButHadArrivedCantBeSentAgain) {
  MyOffer();
  Wait(1);
  faults = {.lostAnswers = 1'000, .only = "trades/listings/direct/"};
  Touch("twoButtonRow", "sendButton");
  Wait(9);
  Press("leaveButton");
  EXPECT_TRUE(world->Find<TradeSummaryView>());
  faults = {};
  WaitUntil([&] { return !world->Find<TradeSummaryView>(); });
  EXPECT_TRUE(Appears("GenericNotification"));
  EXPECT_EQ(Sent(), 1u);
}

TEST_F(TradeSummaryTest, AnOfferThatEndsWhileItIsOpenSaysSoAndStays) {
  services->preferences.SetInt(player->custId + "_show_tutorial_popup_TRADING", 1);
  host.Change([&] { host.trades.Offer({me, ben, {common[0]}, {common[1]}}, "", host.Now()); });
  TradeSummaryView::Show(host.trades.OpenBy(me)[0].id);
  WaitUntil([&] { return Shows("Withdraw offer"); });
  world->clock.DriveByHand(world->clock.UtcNow() + 48LL * 3600'000 - 5'000);
  WaitUntil([&] { return Shows("Expired"); });
  EXPECT_FALSE(Shows("Withdraw offer"));
  EXPECT_EQ(world->FindAll<OnboardingTutorialPopup>().size(), 1) << "explained once";
  faults.delay = 1000;  // were it to ask again, it would turn
  Wait(5);
  EXPECT_TRUE(Shows("Expired"));
}

TEST_F(TradeSummaryTest, AnOpenOfferTellsWhatTheOtherPlayerHasDone) {
  player->Get<AlertsManager>().GetAlerts();
  host.Change([&] { host.trades.Offer({me, ben, {common[0]}, {common[1]}}, "", host.Now()); });
  const std::string mine = host.trades.OpenBy(me)[0].id, theirs = OfferOfBen();
  Wait(1);
  player->Get<AlertsManager>().MarkAsRead(player->Get<AlertsManager>().UnreadOffers());
  TradeSummaryView::Show(mine);
  WaitUntil([&] { return Shows("Withdraw offer"); });
  host.Change([&] { host.trades.Reject(mine, ben, 0, host.Now()); });
  WaitUntil([&] { return Shows("Rejected"); });
  world->backPressed();
  Wait(1);
  TradeSummaryView::Show(theirs);
  WaitUntil([&] { return Shows("Offer will expire"); });
  Touch("threeButtonRow", "rejectButton");
  host.Change([&] { host.trades.Withdraw(theirs, ben, host.Now()); });
  Wait(1);
  world->backPressed();  // instead of choosing the words
  WaitUntil([&] { return Shows("Cancelled"); });

  const std::string next = OfferOfBen();
  faults = {.delay = 2, .only = "trades/listings/"};
  TradeSummaryView::Show(next);
  Wait(1);
  host.Change([&] { host.trades.Withdraw(next, ben, host.Now()); });
  Wait(5);
  EXPECT_FALSE(Shows("Offer will expire")) << "also while the offer was on its way";
}

TEST_F(TradeSummaryTest, AnOfferIsWithdrawnAtOnce) {
  host.Change([&] { host.trades.Offer({me, ben, {common[0]}, {common[1]}}, "", host.Now()); });
  TradeSummaryView::Show(host.trades.OpenBy(me)[0].id);
  Press("withdrawButton");
  Wait(1);
  EXPECT_EQ(Sent(), 0u);
}

TEST_F(TradeSummaryTest, WhatIsWithdrawnOnAnotherDeviceEndsHere) {
  host.Change([&] { host.trades.Offer({me, ben, {common[0]}, {common[1]}}, "", host.Now()); });
  AppStaticData::Get().sceneTab = TradesController::OwnTrades;
  Open("TradesScene");
  world->Find<TradesController>()->TabBarButtonPressed(TradesController::Sent);
  Press("whole");
  WaitUntil([&] { return Shows("Withdraw offer"); });
  host.Change([&] { host.trades.Withdraw(host.trades.OpenBy(me)[0].id, me, host.Now()); });
  player->possessionsChanged();
  WaitUntil([&] { return Shows("Cancelled"); });
  EXPECT_FALSE(Shows("Withdraw offer"));
  EXPECT_FALSE(world->Find("TradeCell"));
}

TEST_F(TradeSummaryTest, AnOpenOfferFollowsWhatThePlayerOwns) {
  LocalisationManager::Get().ReadStrings(host.texts.Strings());
  const auto owns = [&] {
    return Shows("You own: " + std::to_string(host.ownership.Cards(me, common[0]).count));
  };
  TradeSummaryView::Show(OfferOfBen());
  WaitUntil(owns);
  Wait(1);
  host.Change([&] { host.ownership.ChangeCards(me, common[0], {.count = 1}, host.Now()); });
  EXPECT_FALSE(owns());
  player->possessionsChanged();
  Wait(1);
  EXPECT_TRUE(owns());
}

TEST_F(TradeSummaryTest, LockedCardsAreNamedAsTheBuilderOpensAndTakenOut) {
  host.Change([&] {
    for (const auto& [player, card] : {std::pair(ben, common[0]), std::pair(me, common[1])}) {
      const int copies = host.ownership.Cards(player, card).count;
      host.ownership.ChangeCards(player, card, {.locked = copies, .fusing = copies}, host.Now());
    }
  });
  CardSummaryManager::Instance()->RefreshCardSummary({});
  Wait(1);
  TradeBuildingScene::Open({.nickname = "Ben", .custId = ben}, {common[0], common[2]},
                           {common[1], common[3]});
  for (int told = 0; told < 2; ++told) {
    ASSERT_TRUE(Appears("BasicPopupController"));
    Press("doneButton");
  }
  const auto& builder = *world->Find<TradeBuildingScene>();
  EXPECT_EQ(builder.Chosen(common[0]), 0);
  EXPECT_EQ(builder.Chosen(common[2]), 1);
  Press("nextButton");
  EXPECT_EQ(builder.Chosen(common[1]), 0);
  EXPECT_EQ(builder.Chosen(common[3]), 1);

  Wait(1);
  host.Change([&] {
    const int copies = host.ownership.Cards(me, common[3]).count;
    host.ownership.ChangeCards(me, common[3], {.count = -copies}, host.Now());
  });
  player->possessionsChanged();
  ASSERT_TRUE(Appears("BasicPopupController")) << "also later";
  EXPECT_EQ(builder.Chosen(common[3]), 0);
}

TEST_F(TradeSummaryTest, AnOfferDoesntGoBackUnchanged) {
  const std::string id = OfferOfBen();
  const auto listing = std::make_shared<RWListing>(
      FromJson<RWListing>(host.trades.Describe(host.trades.Find(id, me), me, "en")));
  TradeBuildingScene::Open({.nickname = "Ben", .custId = ben}, listing->Gets(), listing->Gives(), listing);
  WaitUntil([&] {
    const auto* builder = world->Find<TradeBuildingScene>();
    return builder && builder->TheirCopies(common[0]).c > 0;
  });
  Wait(1);
  const auto canGoOn = [&] { return world->Find("nextButton")->Get<Button>()->Interactable(); };
  EXPECT_TRUE(canGoOn()) << "to what the player gives";
  Press("nextButton");
  EXPECT_FALSE(canGoOn());
  world->Find<TradeBuildingScene>()->RemoveCard(legendary[0]);
  EXPECT_TRUE(canGoOn());
}

TEST_F(TradeSummaryTest, WhatAnOfferLocksCanBeAskedForInTheAnswer) {
  const std::string id = OfferOfBen();
  host.Change([&] {
    const int count = host.ownership.Cards(ben, common[0]).count;
    host.ownership.ChangeCards(ben, common[0], {.count = 1 - count}, host.Now());
  });
  RWListing listing = FromJson<RWListing>(host.trades.Describe(host.trades.Find(id, me), me, "en"));
  TradeBuildingScene::Open({.nickname = "Ben", .custId = ben}, listing.Gets(), listing.Gives(),
                           std::make_shared<RWListing>(listing));
  const auto copies = [&] {
    const auto* builder = world->Find<TradeBuildingScene>();
    return builder ? builder->TheirCopies(common[0]) : CardSummaryObject{};
  };
  WaitUntil([&] { return copies().c == 1; });
  EXPECT_EQ(copies().l, 0);

  // Somebody else is offered it meanwhile.
  host.Change([&] {
    host.trades.Withdraw(id, ben, host.Now());
    host.ownership.ChangeCards(ben, common[0], {.locked = 1, .trading = 1}, host.Now());
  });
  world->Find<TradeBuildingScene>()->Setup();
  EXPECT_TRUE(Appears("BasicPopupController", 2));
  EXPECT_EQ(world->Find<TradeBuildingScene>()->Chosen(common[0]), 0);
}

}  // namespace
