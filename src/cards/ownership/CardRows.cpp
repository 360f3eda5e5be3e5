#include "cards/ownership/CardRows.h"

namespace {

using Sort = CardManager::SortCondition;

void AddRows(std::vector<CardRow>& rows, const CardList& cards) {
  constexpr size_t cardsInRow = 3;
  for (size_t i = 0; i < cards.size(); i += cardsInRow) {
    const auto end = cards.begin() + static_cast<std::ptrdiff_t>(std::min(i + cardsInRow, cards.size()));
    rows.emplace_back(CardList(cards.begin() + static_cast<std::ptrdiff_t>(i), end));
  }
}

}  // namespace

std::vector<CardRow> CardRows::Build(CardList& cards, const CollectionList& collections,
                                     const CardSummaries& owned) {
  if (fusionTab && condition == Sort::ID) condition = Sort::FUSION_READINESS;
  if (!fusionTab && condition == Sort::FUSION_READINESS) condition = Sort::ID;
  const bool byId = condition == Sort::ID;
  if (!(searching && byId)) {
    cards = ascending ? CardManager::SortBy(cards, condition, owned, language)
                      : CardManager::SortByDescending(cards, condition, owned, language);
  }

  std::vector<CardRow> rows;
  if (!byId || searching) {
    AddRows(rows, cards);
    return rows;
  }
  auto groups = CardManager::SortCardModelsIntoCollections(cards);
  cards.clear();
  for (const auto& collection : collections) {
    CardList* group = groups.Find(collection->id);
    if (!group) continue;
    std::ranges::stable_sort(*group, {}, [](const CardModel& card) { return card->ccid; });
    rows.emplace_back(collection);
    AddRows(rows, *group);
    cards.insert(cards.end(), group->begin(), group->end());
  }
  return rows;
}
