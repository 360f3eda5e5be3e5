#include "cards/decks/DeckFirebaseManager.h"
#include "cards/decks/DeckSharingRequests.h"
#include "cards/decks/DeckSlots.h"
#include "collection/PlayerWorld.h"
#include "engine/data/Unicode.h"

namespace {

struct DecksTest : testing::Test, PlayerWorld {
  std::vector<int> cards;  // as many owned ones as a deck takes
  DecksTest() {
    bool known = false;
    CardSummaryManager::Instance()->UpdateCardSummary([&](bool) { known = true; });
    WaitUntil([&] { return known; });
    cards = CardSummaryManager::Instance()->GetOwnedCMIDs();
    cards.resize(static_cast<size_t>(RWDeck::DeckSize()));
  }
  DataReference node = DeckFirebaseManager::Node();

  void Set(const std::string& key, const Json& value) {
    std::optional<bool> written;
    node.Child(key).Set(value, [&](bool ok) { written = ok; });
    WaitUntil([&] { return written.has_value(); });
    EXPECT_TRUE(*written);
  }
  LoadedDecks Load() {
    std::optional<LoadedDecks> loaded;
    DeckFirebaseManager::FetchFirebaseDecks([&](const LoadedDecks& decks) { loaded = decks; });
    WaitUntil([&] { return loaded.has_value(); });
    return *loaded;
  }
  Json Stored() {
    const auto read = node.Read();
    WaitUntil([&] { return read.Ready(); });
    return read.Value().value;
  }
  static std::string Names(const std::vector<RWDeck>& decks) {
    std::string names;
    for (const RWDeck& deck : decks) names += deck.name;
    return names;
  }
};

TEST_F(DecksTest, LoadingLosesNoDeck) {
  Set("a", {{"name", "A"}, {"cards", cards}});
  Set("b", {{"name", "B"}, {"cards", "oops"}});  // can't be read, but may be again one day
  Set("c", {{"name", "C"}, {"cards", {1, 0, 2}}, {"lastPlayed", 5}});
  Set("ghost", {{"lastPlayed", 7}});
  // The single deck of long ago.
  Set("name", "D");
  Set("cards", {7, 8});
  Set("key", "key");

  LoadedDecks loaded = Load();
  EXPECT_EQ(Names(loaded.decks), "CAD");
  EXPECT_EQ(loaded.validDecksCount, 1);
  EXPECT_EQ(loaded.selectedDeck->name, "C");
  EXPECT_EQ(player->deck->name, "C");
  Wait(1);
  const Json stored = Stored();
  EXPECT_EQ(stored.size(), 4) << stored.dump(1);
  EXPECT_TRUE(stored.contains("b"));

  player->SetSelectedDeckKey("a");
  loaded = Load();
  EXPECT_EQ(Names(loaded.decks), "CDA");
  EXPECT_EQ(loaded.selectedDeck->name, "A");
  EXPECT_EQ(loaded.decks[1].cards, (std::vector{7, 8}));

  DeckFirebaseManager::DeleteFirebaseDeck("");
  DeckFirebaseManager::DeleteFirebaseDeck("a/cards");
  DeckFirebaseManager::UpdateLastPlayedForDeck("");
  Wait(1);
  EXPECT_EQ(Stored(), stored);
}

TEST_F(DecksTest, AFailedReadIsNotTheSameAsNoDecks) {
  EXPECT_FALSE(Load().failed);
  player = nullptr;
  EXPECT_TRUE(Load().failed);
}

TEST_F(DecksTest, WritingTwiceMakesOneDeck) {
  RWDeck deck;
  deck.name = "Fresh";
  deck.cards = cards;
  deck.card_back = "Old";
  deck.deck_sleeve_v2 = "New";
  int written = 0;
  const auto done = [&](bool ok) { written += ok; };
  DeckFirebaseManager::WriteDeckToFirebase(deck, done);
  DeckFirebaseManager::WriteDeckToFirebase(deck, done);
  WaitUntil([&] { return written == 2; });
  const Json stored = Stored();
  ASSERT_EQ(stored.size(), 1);
  EXPECT_EQ(stored[deck.key], Json({{"card_back", "Old"},
                                    {"cards", cards},
                                    {"deck_sleeve_v2", "New"},
                                    {"key", deck.key},
                                    {"lastPlayed", 0},
                                    {"name", "Fresh"}}));
  EXPECT_TRUE(deck.DeckIsComplete());
  deck.cards[3] = 0;
  EXPECT_FALSE(deck.DeckIsComplete());
}

// --- Building ---

TEST_F(DecksTest, OneUndoTakesBackAnyChange) {
  DeckSlots slots;
  const std::vector<int> start = {cards[0], 0, cards[2], 99999, cards[4]};  // the fourth isn't known here yet
  const auto card = [&](size_t index) { return *DatabaseManager::GetCardModel(cards[index]); };
  const std::pair<const char*, std::function<void()>> changes[] = {
      {"add", [&] { slots.Add(card(9)); }},
      {"take out", [&] { slots.Add(card(2)); }},
      {"replace", [&] { slots.Select(0), slots.Add(card(9)); }},
      {"drop", [&] { slots.Put(card(9), 4); }},
      {"drop one that is in it", [&] { slots.Put(card(0), 4); }},
      {"remove", [&] { slots.Remove(cards[4]); }},
      {"clear", [&] { slots.ClearAll(); }},
      {"sort", [&] { slots.SortByAlbum(); }},
      {"complete", [&] { slots.AutoComplete(CardSummaryManager::Instance()->GetOwnedCardModels()); }},
  };
  for (const auto& [name, change] : changes) {
    SCOPED_TRACE(name);
    slots.Load(start);
    const std::vector<int> loaded = slots.Ids();
    EXPECT_FALSE(slots.CanUndo() || slots.ChangesMade());
    change();
    EXPECT_NE(slots.Ids(), loaded);
    EXPECT_TRUE(slots.CanUndo() && slots.ChangesMade());
    std::set<int> different(slots.Ids().begin(), slots.Ids().end());
    different.erase(0);
    EXPECT_EQ(different.size(), slots.Ids().size() - static_cast<size_t>(std::ranges::count(slots.Ids(), 0)));
    slots.Undo();
    EXPECT_EQ(slots.Ids(), loaded);
    EXPECT_FALSE(slots.CanUndo());
  }
}

TEST_F(DecksTest, CardsGoToTheSlotChosenThenToFreeOnes) {
  DeckSlots slots;
  slots.Load({cards[0], 0, cards[2]});
  const auto add = [&](size_t index) { slots.Add(*DatabaseManager::GetCardModel(cards[index])); };
  slots.Select(2);
  add(5);
  add(6);
  add(7);
  EXPECT_EQ(std::vector(slots.Ids().begin(), slots.Ids().begin() + 5),
            (std::vector{cards[0], cards[6], cards[5], cards[7], 0}));
  const CardList owned = CardSummaryManager::Instance()->GetOwnedCardModels();
  slots.AutoComplete(owned);
  EXPECT_TRUE(slots.IsFull());

  // Traded away: the card holds its place until there is another.
  Own(cards[5], 0);
  Own(cards[0], 0);
  EXPECT_EQ(slots.Count(), RWDeck::DeckSize() - 2);
  slots.AutoComplete(owned);
  EXPECT_TRUE(slots.IsFull());
  const std::vector<int> full = slots.Ids();
  const CardList all = DatabaseManager::GetAllCards();
  const auto other = std::ranges::find_if(all, [&](const CardModel& card) { return !slots.Has(card->id); });
  EXPECT_FALSE(slots.Add(**other)) << "no room";
  EXPECT_EQ(slots.Ids(), full);
}

// --- Sharing ---

TEST_F(DecksTest, ADeckTravelsByItsCode) {
  const auto ask = [&](const auto& sent) {
    WaitUntil([&] { return sent.Ready(); });
    return sent.Value();
  };
  const std::string code = ask(Send<SendDeckCodeRequest>(cards))->answer;
  ASSERT_TRUE(GetCommunityDeckRequest::IsCode(code));
  EXPECT_EQ(ask(Send<GetCommunityDeckRequest>(ToLower(code)))->answer.card_models, cards);
  EXPECT_FALSE(ask(Send<GetCommunityDeckRequest>("AAAAAA"))->succeeded);
  EXPECT_FALSE(ask(Send<GetCommunityDeckRequest>("../../x"))->succeeded);
  EXPECT_FALSE(GetCommunityDeckRequest::IsCode("../../"));

  const std::vector<CuratedDeck> curated = ask(Send<GetCuratedDecksRequest>())->answer;
  EXPECT_FALSE(curated.empty());
  for (const CuratedDeck& deck : curated) {
    const RWDeck copy = RWDeck::CopyOf(deck.title, deck.card_models);
    EXPECT_EQ(copy.cards, deck.card_models) << deck.title;
    EXPECT_EQ(copy.cards.size(), static_cast<size_t>(RWDeck::DeckSize())) << deck.title;
  }
  EXPECT_EQ(RWDeck::CopyOf("", {cards[0], cards[0], 99999, cards[1]}).cards,
            (std::vector{cards[0], 0, 0, cards[1]}));
  EXPECT_EQ(RWDeck::CopyOf("", std::vector(1000, 0)).cards.size(), static_cast<size_t>(RWDeck::DeckSize()));
}

}  // namespace
