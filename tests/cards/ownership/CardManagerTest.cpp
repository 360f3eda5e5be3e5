#include "cards/ownership/CardManager.h"

#include "cards/CardWorld.h"

namespace {

using Sort = CardManager::SortCondition;
using Filter = CardManager::FilterCondition;

// Cards named by letters, so that an order reads as a word.
struct Deck {
  CardList cards;
  CardSummaries owned;

  RWCardModel card;  // of the next one
  void Add(int id, const std::string& name, int copies = -1, int64_t time = 0) {
    card.id = id;
    card.ccid = 100 - id;
    card.name = name;
    cards.push_back(std::make_shared<RWCardModel>(card));
    if (copies < 0) return;
    RWCardSummary& summary = owned.cardSummary[id];
    summary.cmid = id;
    summary.count = copies;
    summary.received = summary.lastModified = time;
  }
  static std::string Word(const CardList& list) {
    std::string word;
    for (const CardModel& card : list) word += card->name;
    return word;
  }
  std::string Up(Sort sort) const { return Word(CardManager::SortBy(cards, sort, owned)); }
  std::string Down(Sort sort) const { return Word(CardManager::SortByDescending(cards, sort, owned)); }
};

}  // namespace

TEST(CardManager, SortsByWhatThePlayerOwns) {
  Deck deck;
  deck.Add(4, "A", 3, 10);
  deck.Add(3, "B", 0, 30);
  deck.Add(2, "C", 1, 20);
  deck.Add(1, "D");
  const struct {
    Sort sort;
    const char *up, *down;
  } cases[] = {
      {Sort::ID, "DCBA", "ABCD"},
      {Sort::NAME, "ABCD", "DCBA"},
      {Sort::RECEIVED, "ACBD", "CABD"},
      {Sort::NUMBEROWNED, "CABD", "ACBD"},
      {Sort::LAST_MODIFIED, "ACBD", "BCAD"},
      {Sort::COST, "ABCD", "ABCD"},
      {Sort::SEARCHING, "ABCD", "ABCD"},
  };
  for (const auto& [sort, up, down] : cases) {
    EXPECT_EQ(deck.Up(sort), up) << static_cast<int>(sort);
    EXPECT_EQ(deck.Down(sort), down) << static_cast<int>(sort);
  }
  deck.owned.cardSummary[2].fusionNeed = 4;
  deck.owned.cardSummary[2].fusionHave = 1;
  EXPECT_EQ(deck.Up(Sort::FUSION_READINESS), "CABD");
  EXPECT_EQ(deck.Down(Sort::FUSION_READINESS), "CABD");

  const CardManager::OtherPlayersCards others = {{4, {.c = 1}}, {1, {.c = 2}}, {2, {.c = 0}}};
  EXPECT_EQ(Deck::Word(CardManager::SortOtherPlayerCardsBy(deck.cards, Sort::NUMBEROWNED, others)), "ADBC");
  EXPECT_EQ(Deck::Word(CardManager::SortOtherPlayerCardByDescending(deck.cards, Sort::NUMBEROWNED, others)),
            "DABC");
}

TEST(CardManager, Filters) {
  Deck deck;
  deck.Add(1, "A", 2);
  deck.card.formulaID = 5;
  deck.Add(2, "B", 1);
  deck.Add(3, "C", 3);
  deck.owned.cardSummary[3].count_locked = 3;
  const auto filter = [&](std::vector<Filter> filters) {
    return Deck::Word(CardManager::FilterBy(deck.cards, filters, deck.owned));
  };
  EXPECT_EQ(filter({}), "ABC");
  EXPECT_EQ(filter({Filter::DUPLICATE, Filter::FUSION}), "C");
  EXPECT_EQ(filter({Filter::UNLOCKED}), "AB");
}
