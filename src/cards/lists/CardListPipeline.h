#pragma once
#include <variant>

#include "cards/filters/CardSearch.h"
#include "cards/filters/FilterCriteria.h"
#include "cards/ownership/CardManager.h"

// The first stage that a change of a card list makes run again.
enum class FetchCardStep {
  NONE = -1,
  ALL_CARDS = 0,
  FILTERED_CARDS = 1,
  ALL_HAVE_NEED_CARDS = 2,
  SEARCH_CARDS = 3,
  SORT_CARDS = 4,
};

// Which cards a list keeps.
enum class AllHaveNeed { ALL, HAVE, NEED };

// What a row of a card list shows: a collection's header, or as many cards as stand side by side.
using CardRow = std::variant<Shared<RWCollection>, CardList>;

// What each stage leaves for the next one.
struct CardLists {
  CollectionList collections;  // of all albums, in the order in which the list shows them
  CardList allCardModels, filteredCardModels, allHaveNeedCardModels;
  CardList searchCardModels;  // in the order shown
  std::vector<CardRow> collectionSortedCellData;
};

// Turns the catalogue into the rows of a card list. It runs beside the game's thread, with copies of all that
// it needs. A list with other cards or another order replaces the stage in question:
//
//   struct CraftingCards : CardListPipeline {
//     void ManualFilterOut() override { std::erase_if(lists.filteredCardModels, TooRare); }
//   };
class CardListPipeline {
 public:
  using SortCondition = CardManager::SortCondition;
  virtual ~CardListPipeline() = default;

  // --- What the player and the screen have chosen ---
  std::vector<FilterCriteria> criteria;
  std::vector<std::string> featuredCollections;
  AllHaveNeed allHaveNeed = AllHaveNeed::HAVE;
  std::string searchText;
  TagNames tagNames;
  SortCondition currentSortingCondition = SortCondition::ID;
  bool ascending = false;
  std::string language = "en";
  size_t cardsInRow = 3;
  std::shared_ptr<const CardSummaries> owned = std::make_shared<CardSummaries>();

  // From what an earlier run has left.
  void Run(FetchCardStep firstStage, const CardLists& before);
  CardLists lists;

 protected:
  virtual void UpdateAllCards();
  virtual void UpdateFilteredCards();
  virtual void ManualFilterOut() {}  // takes more cards out of the filtered ones
  virtual void UpdateAllHaveNeedCards();
  virtual void UpdateSearchCards();
  virtual void SortCards();
  virtual void ApplySortCondition();  // to lists.searchCardModels

 private:
  void AddCollections();
  void AddRows(const CardList& cards);
};
