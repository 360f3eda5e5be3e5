#include "cards/lists/CardListPipeline.h"

#include "cards/CardWorld.h"

namespace {

// The stages, over cards that no database holds.
struct Pipeline : CardListPipeline {
  CardLists source;

  Pipeline() {
    for (const int id : {8, 7})
      source.collections.push_back(std::make_shared<RWCollection>(RWCollection{.id = id}));
    for (const int id : {4, 3, 2, 1}) Add(id, 7);
    Add(5, 8);
    Add(6, 9);  // of a collection that isn't shown
  }
  void Add(int id, int collection) {
    RWCardModel card = TestCard(id, std::string(1, static_cast<char>('F' - id)));
    card.cid = collection;
    source.filteredCardModels.push_back(std::make_shared<RWCardModel>(card));
  }
  std::string Rows() {
    Run(FetchCardStep::ALL_HAVE_NEED_CARDS, source);
    std::string text;
    for (const CardRow& row : lists.collectionSortedCellData) {
      if (const auto* header = std::get_if<Shared<RWCollection>>(&row)) {
        text += fmt::format("[{}]", (*header)->id);
        continue;
      }
      for (const CardModel& card : std::get<CardList>(row)) text += std::to_string(card->id);
      text += ' ';
    }
    return text;
  }
};

}  // namespace

TEST(CardListPipeline, LaysOutRows) {
  Pipeline cards;
  cards.allHaveNeed = AllHaveNeed::ALL;
  EXPECT_EQ(cards.Rows(), "[8]5 [7]123 4 ");
  cards.cardsInRow = 4;
  EXPECT_EQ(cards.Rows(), "[8]5 [7]1234 ");

  cards.currentSortingCondition = CardManager::SortCondition::NAME;
  cards.ascending = true;
  EXPECT_EQ(cards.Rows(), "6543 21 ");
  cards.ascending = false;
  EXPECT_EQ(cards.Rows(), "1234 56 ");

  cards.currentSortingCondition = CardManager::SortCondition::ID;
  cards.searchText = "c";  // "Card" doesn't matter: the names are letters
  EXPECT_EQ(cards.Rows(), "3 ");
}

TEST(CardListPipeline, KeepsWhatThePlayerHasOrLacks) {
  Pipeline cards;
  CardSummaries owned;
  owned.cardSummary[2] = {.cmid = 2, .count = 1};
  owned.cardSummary[5] = {.cmid = 5, .count = 0};
  cards.owned = std::make_shared<CardSummaries>(owned);
  EXPECT_EQ(cards.Rows(), "[7]2 ");
  cards.allHaveNeed = AllHaveNeed::NEED;
  EXPECT_EQ(cards.Rows(), "[8]5 [7]134 ");
}
