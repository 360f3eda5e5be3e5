#include "account/Currency.h"
#include "account/PrefsHelper.h"
#include "app/LocalisationManager.h"
#include "cards/decks/DeckName.h"
#include "cards/decks/DeckSlotCardCell.h"
#include "collection/PlayerWorld.h"
#include "collection/decks/DeckBuildingCollectionView.h"
#include "collection/decks/DeckSaveController.h"
#include "collection/decks/DeckSceneController.h"
#include "engine/ui/Button.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "matches/challenges/NoDecksPopup.h"
#include "matches/modes/DeckChoice.h"
#include "ui/widgets/Carry.h"

namespace {

struct DeckSceneTest : testing::Test, PlayerWorld {
  DeckSceneController* scene = nullptr;
  std::vector<int> cards;

  void SetUp() override {
    player->casualGamesPlayed = 2;
    AppStaticData::Get().publicVariables.deckSlotMax = 10;
    for (int id = 0; const CardModel& card : DatabaseManager::GetAllCards())
      if (id++ < RWDeck::DeckSize()) cards.push_back(card->id);
    RWDeck deck;
    deck.name = "Mine";
    deck.cards = cards;
    bool written = false;
    DeckFirebaseManager::WriteDeckToFirebase(deck, [&](bool ok) { written = ok; });
    WaitUntil([&] { return written; });
    Templates::InstallScenes(*world);
    world->scenes.Load("DecksScene");
    WaitUntil([&] { return world->Find("DeckCell") != nullptr; });
    scene = world->Find("deckView")->Get<DeckSceneController>();
  }
  DeckBuildingCollectionView* Builder() { return world->Root().GetInChildren<DeckBuildingCollectionView>(); }
  void Press(const char* name) {
    Object* object = world->Find(name);
    ASSERT_TRUE(object) << name;
    object->Get<Button>()->Click();
    Wait(1);
  }
  Json Stored() {
    const auto read = DeckFirebaseManager::Node().Read();
    WaitUntil([&] { return read.Ready(); });
    return read.Value().value;
  }
};

TEST_F(DeckSceneTest, ACardThatIsTradedAwayIsMissingAtOnce) {
  for (const int card : cards) Own(card);
  CardSummaryManager::Instance()->changed();
  EXPECT_FALSE(world->Find("needTag"));
  EXPECT_TRUE(scene->selectedDeck->DeckIsComplete());
  Own(cards[0], 0);
  CardSummaryManager::Instance()->changed();
  EXPECT_TRUE(world->Find("needTag"));
  EXPECT_EQ(world->Find("bannerLabel")->Get<Text>()->GetText(), "INCOMPLETE");
}

TEST_F(DeckSceneTest, ADeckIsSortedAlsoWhileOneOnlyLooksAtIt) {
  DeckSlots sorted;
  sorted.Load(cards);
  sorted.SortByRarity();
  ASSERT_NE(sorted.Ids(), cards);
  Press("optionsButton");
  Press("rarityButton");
  Press("DeckCell");
  EXPECT_EQ(scene->selectedDeck->cards, sorted.Ids());
  EXPECT_EQ(Stored().front().at("cards"), Json(cards)) << "until it is saved";
  scene->EditDeckButtonPressed();
  scene->SaveDeckButtonPressed();
  WaitUntil([&] { return !Builder(); });
  EXPECT_EQ(Stored().front().at("cards"), Json(sorted.Ids()));
}

TEST_F(DeckSceneTest, ADeckThatIsDeletedUnderAnotherFingerStaysDeleted) {
  Wait(1);
  const Vec2 deck = world->Find("DeckCell")->rect.WorldRect().Center();
  Touch(InputEvent::Type::PointerDown, deck);
  scene->DeleteDeck(*scene->selectedDeck);
  Wait(1);
  Press("warnedButton");
  Touch(InputEvent::Type::PointerUp, deck);
  EXPECT_FALSE(scene->selectedDeck);
}

TEST_F(DeckSceneTest, ADeckThatAnotherDeviceHasChangedIsEditedAsItIsNow) {
  const DataPath saved(DeckFirebaseManager::Node().Child(scene->selectedDeck->key + "/cards").Path());
  const auto changeThere = [&] {
    std::swap(cards.front(), cards.back());
    host.Change([&] { host.database.Write(saved, cards, host.Now()); });
    Wait(1);
  };
  changeThere();
  scene->EditDeckButtonPressed();
  EXPECT_EQ(Builder()->slots.Ids(), cards);
  changeThere();
  scene->ExitDeckBuildingEditMode();
  Wait(1);
  EXPECT_EQ(scene->selectedDeck->cards, cards);
}

TEST_F(DeckSceneTest, TheLastDeckGoesAlsoWhenAnotherDeviceDeletesIt) {
  const DataPath decks(DeckFirebaseManager::Node().Path());
  host.Change([&] { host.database.Write(decks, nullptr, host.Now()); });
  Wait(1);
  EXPECT_TRUE(scene->decksList.empty());
  EXPECT_FALSE(player->deck);
}

TEST_F(DeckSceneTest, AFailedSaveLosesNothing) {
  scene->EditDeckButtonPressed();
  Builder()->slots.Remove(cards[3]);
  std::vector<int> changed = cards;
  changed[3] = 0;

  services->network->faults.offline = true;
  scene->SaveDeckButtonPressed();
  scene->ExitDeckBuildingEditMode();  // not while it is on its way
  Wait(20);
  ASSERT_TRUE(Builder());
  EXPECT_EQ(Builder()->slots.Ids(), changed);
  EXPECT_TRUE(Builder()->slots.ChangesMade());
  EXPECT_EQ(scene->selectedDeck->cards, cards);  // what is shown is what is kept

  services->network->faults.offline = false;
  Wait(1);
  scene->SaveDeckButtonPressed();
  WaitUntil([&] { return !Builder(); });
  EXPECT_EQ(scene->selectedDeck->cards, changed);
  const Json stored = Stored();
  ASSERT_EQ(stored.size(), 1);
  EXPECT_EQ(stored.front().at("cards"), Json(changed));
}

TEST_F(DeckSceneTest, WhatWasGivenUpIsNotKeptLater) {
  const auto leave = [&] {
    scene->ExitDeckBuildingEditMode();
    Wait(1);
    Press("doneButton");
    EXPECT_FALSE(Builder());
  };
  services->network->faults.offline = true;
  scene->EditDeckButtonPressed();
  Builder()->slots.Remove(cards[3]);
  scene->SaveDeckButtonPressed();
  Wait(1);
  Press("leaveButton");
  Press("doneButton");  // the news that it failed
  leave();

  scene->CopyDeck(*scene->selectedDeck);
  scene->SaveDeckButtonPressed();
  Wait(1);
  Press("saveDeckButton");
  Press("leaveButton");
  Press("doneButton");
  Press("cancelButton");
  leave();

  services->network->faults.offline = false;
  Wait(60);
  const Json stored = Stored();
  ASSERT_EQ(stored.size(), 1);
  EXPECT_EQ(stored.front().at("cards"), Json(cards));
}

TEST_F(DeckSceneTest, ATouchWhereABubblePointsStartsANewDeck) {
  player->prefs.onboardingComplete = true;
  services->preferences.SetInt(player->custId + "_show_deck_building_tutorials", 1);
  for (const char* known : {"deck_tutorial_1", "deck_tutorial_2"})
    PrefsHelper::SetDeckBuildingTutorialShown(known);
  world->scenes.Load("DecksScene");
  WaitUntil([&] { return world->Find("tutorialLabel") != nullptr; });
  Wait(1);
  Tap(world->Find("NewDeckCell")->rect.WorldRect().Center());
  Wait(2);
  EXPECT_FALSE(world->Find("tutorialLabel"));
  EXPECT_TRUE(Builder());
}

TEST_F(DeckSceneTest, ACarriedCardStaysInTheHandWhateverOthersDo) {
  for (const int card : cards) Own(card);
  scene->EditDeckButtonPressed();
  Builder()->slots.Remove(cards[0]);
  Wait(1);
  const auto* carried = Builder()->object().Find("Cells")->GetInChildren<Carry>();
  const Vec2 slot = Builder()->object().GetInChildren<DeckSlotCardCell>()->object().rect.WorldRect().Center();
  Touch(InputEvent::Type::PointerDown, carried->object().rect.WorldRect().Center());
  Wait(0.5);
  Touch(InputEvent::Type::PointerMove, slot);
  EXPECT_TRUE(carried->Carried());
  Own(cards[1], 0);
  CardSummaryManager::Instance()->changed();
  Wait(1);
  EXPECT_TRUE(carried->Carried());
  Touch(InputEvent::Type::PointerUp, slot);
  EXPECT_NE(Builder()->slots.At(0), nullptr);
}

// As by a challenge that the player accepts.
TEST_F(DeckSceneTest, ABattleInBetweenLosesNoDeck) {
  scene->EditDeckButtonPressed();
  Builder()->slots.Remove(cards[3]);
  Builder()->CardsShown();
  DeckFirebaseManager::UpdateLastPlayedForDeck(scene->selectedDeck->key);
  world->scenes.Load("HomeScreen");
  Wait(2);
  ASSERT_FALSE(Builder());
  world->scenes.Load("DecksScene");
  WaitUntil([&] { return Builder(); });
  EXPECT_EQ(Builder()->slots.Ids()[3], 0);
  EXPECT_EQ(Builder()->slots.Ids()[4], cards[4]);
  EXPECT_TRUE(Builder()->slots.ChangesMade());
  scene = world->Find("deckView")->Get<DeckSceneController>();
  scene->SaveDeckButtonPressed();
  WaitUntil([&] { return !Builder(); });
  const Json stored = Stored();
  ASSERT_EQ(stored.size(), 1);
  EXPECT_GT(stored.front().at("lastPlayed"), 0);
}

// A link may lead to them from the screen of a league.
TEST_F(DeckSceneTest, ADeckIsChosenOnlyForAMatchThatWaitsBelow) {
  DeckChoice::Open(GameStaticData::GameType::LEAGUE, {});
  Wait(1);
  EXPECT_TRUE(world->Find("practiceButton"));
  world->scenes.Load("DecksScene");
  Wait(1);
  EXPECT_FALSE(world->Find("practiceButton"));
}

TEST_F(DeckSceneTest, ADeckIsSavedOnceHoweverOftenSaveIsPressed) {
  scene->NewDeckButtonPressed();
  Builder()->slots.Add(*DatabaseManager::GetCardModel(cards[0]));
  scene->SaveDeckButtonPressed();
  Wait(1);
  auto& screen = *world->Root().GetInChildren<DeckSaveController>();
  Press("DeckImageCell");
  int saves = 0;
  screen.saved.Add(&screen, [&](const RWDeck&) { ++saves; });
  services->network->faults.delay = 2;
  Button& save = *world->Find("saveDeckButton")->Get<Button>();
  save.Click();
  world->Find("inputField")->Get<TextField>()->SetText("Other");  // looks anew whether the deck may be saved
  save.Click();
  Wait(5);
  EXPECT_EQ(saves, 1);
}

TEST_F(DeckSceneTest, TheFirstDeckComesToAnEmptyListAndIsNamedInThePlayersLanguage) {
  scene->DeleteDeck(*scene->selectedDeck);
  Wait(1);
  Press("warnedButton");
  ASSERT_TRUE(scene->decksList.empty());
  DeckFirebaseManager::SetInitialDeck(cards);
  Wait(1);
  ASSERT_EQ(scene->decksList.size(), 1);
  LocalisationManager::Get().ReadStrings("LK_Starter Deck|Starter\n");
  EXPECT_EQ(DeckName::Of(scene->decksList[0]), "Starter");
  EXPECT_EQ(Stored().front().at("name"), DeckName::ofFirst);
}

TEST_F(DeckSceneTest, WhoHasNoRoomForAnotherDeckCanBuySome) {
  AppStaticData::Get().publicVariables.deckSlotMax = 1;
  host.Change([&] { host.customers.Pay(player->custId, Currency::gems, player->gemCount = 100); });
  Press("NewDeckCell");
  EXPECT_FALSE(Builder());
  Press("doneButton");
  Press("buyButton");
  player->UpdateBalances({{"6500", host.customers.Balance(player->custId, "6500")}});
  Press("NewDeckCell");
  EXPECT_TRUE(Builder());
}

TEST_F(DeckSceneTest, WhoLacksAFullDeckForAFriendsMatchGoesOnBuildingHere) {
  scene->EditDeckButtonPressed();
  NoDecksPopup::Open();
  Wait(1);
  Press("doneButton");
  EXPECT_TRUE(Builder());
  EXPECT_EQ(world->scenes.Count(), 1u);
}

TEST_F(DeckSceneTest, TheBackKeyLeavesTheBuilderOnly) {
  scene->EditDeckButtonPressed();
  Wait(0.5);
  world->backPressed();
  Wait(1);
  EXPECT_FALSE(Builder());
  EXPECT_TRUE(world->Find("deckView"));
}

TEST_F(DeckSceneTest, LeavingAsksWhenThereIsSomethingToLose) {
  scene->EditDeckButtonPressed();
  scene->ExitDeckBuildingEditMode();
  Wait(1);
  EXPECT_FALSE(Builder());

  // A copy is lost by leaving, changed or not. Who stays still has a copy, and saves it beside the first.
  scene->CopyDeck(*scene->selectedDeck);
  scene->ExitDeckBuildingEditMode();
  Wait(1);
  Press("cancelButton");
  ASSERT_TRUE(Builder());
  scene->SaveDeckButtonPressed();
  Wait(1);
  Press("saveDeckButton");
  WaitUntil([&] { return !Builder(); });
  EXPECT_EQ(Stored().size(), 2);
  EXPECT_EQ(scene->decksList.size(), 2);

  scene->CopyDeck(*scene->selectedDeck);
  scene->ExitDeckBuildingEditMode();
  Wait(1);
  Press("doneButton");
  EXPECT_FALSE(Builder());
  EXPECT_EQ(Stored().size(), 2);
}

}  // namespace
