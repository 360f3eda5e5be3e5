#include "cards/lists/CardListPipeline.h"

#include "cards/filters/FilterHelper.h"

void CardListPipeline::Run(FetchCardStep firstStage, const CardLists& before) {
  lists = before;
  lists.collectionSortedCellData.clear();
  if (firstStage <= FetchCardStep::ALL_CARDS) UpdateAllCards();
  if (firstStage <= FetchCardStep::FILTERED_CARDS) {
    UpdateFilteredCards();
    ManualFilterOut();
  }
  if (firstStage <= FetchCardStep::ALL_HAVE_NEED_CARDS) UpdateAllHaveNeedCards();
  if (firstStage <= FetchCardStep::SEARCH_CARDS) UpdateSearchCards();
  SortCards();
}

void CardListPipeline::UpdateAllCards() {
  lists.allCardModels = DatabaseManager::GetAllCards();
  lists.collections.clear();
  for (const auto& album : DatabaseManager::GetAlbums()) {
    const CollectionList ofAlbum = DatabaseManager::GetCollectionsForAlbum(album->id);
    lists.collections.insert(lists.collections.end(), ofAlbum.begin(), ofAlbum.end());
  }
}

void CardListPipeline::UpdateFilteredCards() {
  lists.filteredCardModels = criteria.empty()
                                 ? lists.allCardModels
                                 : FilterHelper::FilterCardsWithCriteria(criteria, featuredCollections);
}

void CardListPipeline::UpdateAllHaveNeedCards() {
  lists.allHaveNeedCardModels = lists.filteredCardModels;
  if (allHaveNeed == AllHaveNeed::ALL) return;
  std::erase_if(lists.allHaveNeedCardModels, [this](const CardModel& card) {
    return owned->IsCardOwned(card->id) != (allHaveNeed == AllHaveNeed::HAVE);
  });
}

void CardListPipeline::UpdateSearchCards() {
  lists.searchCardModels = SearchCards(lists.allHaveNeedCardModels, searchText, tagNames);
}

void CardListPipeline::ApplySortCondition() {
  const auto sort = ascending ? CardManager::SortBy : CardManager::SortByDescending;
  lists.searchCardModels = sort(lists.searchCardModels, currentSortingCondition, *owned, language);
}

void CardListPipeline::SortCards() {
  const bool byId = currentSortingCondition == SortCondition::ID;
  if (byId && searchText.empty()) return AddCollections();
  if (!byId) ApplySortCondition();  // what a search found is in order already
  AddRows(lists.searchCardModels);
}

void CardListPipeline::AddCollections() {
  auto groups = CardManager::SortCardModelsIntoCollections(lists.searchCardModels);
  lists.searchCardModels.clear();
  for (const auto& collection : lists.collections) {
    CardList* group = groups.Find(collection->id);
    if (!group) continue;
    std::ranges::stable_sort(*group, {}, [](const CardModel& card) { return card->ccid; });
    lists.collectionSortedCellData.emplace_back(collection);
    AddRows(*group);
    lists.searchCardModels.insert(lists.searchCardModels.end(), group->begin(), group->end());
  }
}

void CardListPipeline::AddRows(const CardList& cards) {
  for (size_t first = 0; first < cards.size(); first += cardsInRow) {
    const auto row = std::span(cards).subspan(first, std::min(cardsInRow, cards.size() - first));
    lists.collectionSortedCellData.emplace_back(CardList(row.begin(), row.end()));
  }
}
