#include "cards/ownership/CardManager.h"

#include "engine/data/Log.h"
#include "engine/data/Unicode.h"

namespace {

using Sort = CardManager::SortCondition;

// Looks up each card's key once, and orders by it.
template <class KeyOf>
CardList ByKey(const CardList& cards, bool ascending, const KeyOf& keyOf) {
  using Key = std::decay_t<decltype(keyOf(*cards.front()))>;
  std::vector<std::pair<Key, size_t>> order;
  order.reserve(cards.size());
  for (size_t i = 0; i < cards.size(); ++i) order.emplace_back(keyOf(*cards[i]), i);
  std::ranges::sort(order, [ascending](const auto& a, const auto& b) {
    if (a.first != b.first) return ascending ? a.first < b.first : b.first < a.first;
    return a.second < b.second;
  });
  CardList sorted;
  sorted.reserve(cards.size());
  for (const auto& [key, place] : order) sorted.push_back(cards[place]);
  return sorted;
}

CardList ByName(CardList cards, bool ascending, const std::string& language) {
  std::ranges::stable_sort(cards, [&](const CardModel& a, const CardModel& b) {
    const int compared = CompareInLanguage(a->name, b->name, language);
    return ascending ? compared < 0 : compared > 0;
  });
  return cards;
}

// By the place in a ranking of ids; cards that aren't in it come last.
CardList ByRanking(const CardList& cards, std::vector<int> ranking, bool reversed) {
  if (reversed) std::ranges::reverse(ranking);
  std::unordered_map<int, size_t> places;
  for (size_t i = 0; i < ranking.size(); ++i) places.emplace(ranking[i], i);
  return ByKey(cards, true, [&](const RWCardModel& card) {
    const auto place = places.find(card.id);
    return place == places.end() ? ranking.size() : place->second;
  });
}

// The orders that don't depend on who owns what; empty for the others.
std::optional<CardList> ByCard(const CardList& cards, Sort sort, bool ascending,
                               const std::string& language) {
  const auto by = [&](auto keyOf) { return ByKey(cards, ascending, keyOf); };
  switch (sort) {
    case Sort::ID:
      return by([](const RWCardModel& card) { return card.id; });
    case Sort::NAME:
      return ByName(cards, ascending, language);
    case Sort::RARITY:
      return by([](const RWCardModel& card) { return std::pair(card.matchValue, card.rarity); });
    case Sort::COST:
      return by([](const RWCardModel& card) { return card.energy; });
    case Sort::POWER:
      return by([](const RWCardModel& card) { return card.power; });
    default:
      return std::nullopt;
  }
}

CardList Unsorted(const CardList& cards) {
  LogInfo("WORK IN PROGRESS");
  return cards;
}

CardList SortOwn(const CardList& cards, Sort sort, bool ascending, const CardSummaries& owned,
                 const std::string& language) {
  if (cards.empty()) return cards;
  if (auto sorted = ByCard(cards, sort, ascending, language)) return *std::move(sorted);
  switch (sort) {
    case Sort::RECEIVED:
      return ByRanking(cards, owned.GetDateReceivedSortedCMIDs(), ascending);
    case Sort::LAST_MODIFIED:
      return ByRanking(cards, owned.GetLastModifiedSortedCMIDs(), ascending);
    case Sort::NUMBEROWNED:
      return ByRanking(cards, owned.GetOwnedCMIDs(), !ascending);
    case Sort::FUSION_READINESS:  // the readiest first, either way
      return ByKey(cards, false, [&](const RWCardModel& card) { return owned.GetFusionProgress(card.id); });
    case Sort::UPGRADE_READINESS:
      return ByKey(cards, ascending,
                   [&](const RWCardModel& card) { return owned.GetUpgradeProgress(card.id); });
    default:
      return Unsorted(cards);
  }
}

CardList SortOther(const CardList& cards, Sort sort, bool ascending,
                   const CardManager::OtherPlayersCards& owned, const std::string& language) {
  if (cards.empty()) return cards;
  if (auto sorted = ByCard(cards, sort, ascending, language)) return *std::move(sorted);
  if (sort != Sort::NUMBEROWNED) return Unsorted(cards);
  std::vector<const std::pair<const int, CardSummaryObject>*> entries;
  for (const auto& entry : owned)
    if (entry.second.c > 0) entries.push_back(&entry);
  std::ranges::stable_sort(entries, {}, [](const auto* entry) { return entry->second.c; });
  std::vector<int> ranking;
  for (const auto* entry : entries) ranking.push_back(entry->first);
  return ByRanking(cards, std::move(ranking), !ascending);
}

template <class T>
int Compare(T a, T b) {
  return a < b ? -1 : a > b ? 1 : 0;
}

}  // namespace

CardList CardManager::SortBy(const CardList& cards, Sort sort, const CardSummaries& owned,
                             const std::string& language) {
  return SortOwn(cards, sort, true, owned, language);
}
CardList CardManager::SortByDescending(const CardList& cards, Sort sort, const CardSummaries& owned,
                                       const std::string& language) {
  return SortOwn(cards, sort, false, owned, language);
}
CardList CardManager::SortOtherPlayerCardsBy(const CardList& cards, Sort sort, const OtherPlayersCards& owned,
                                             const std::string& language) {
  return SortOther(cards, sort, true, owned, language);
}
CardList CardManager::SortOtherPlayerCardByDescending(const CardList& cards, Sort sort,
                                                      const OtherPlayersCards& owned,
                                                      const std::string& language) {
  return SortOther(cards, sort, false, owned, language);
}

int CardManager::SortByCount(const RWCardModel& a, const RWCardModel& b, const CardSummaries& owned) {
  return Compare(owned.CardsOwnedForCardModel(b), owned.CardsOwnedForCardModel(a));
}
int CardManager::SortByDateReceived(const RWCardModel& a, const RWCardModel& b, const CardSummaries& owned) {
  const auto received = [&](const RWCardModel& card) {
    const RWCardSummary* summary = owned.GetCardSummary(card.id);
    return summary ? summary->received : 0;
  };
  return Compare(received(b), received(a));
}

OrderedMap<int, CardList> CardManager::SortCardModelsIntoCollections(const CardList& cards) {
  OrderedMap<int, CardList> collections;
  for (const CardModel& card : cards) collections[card->cid].push_back(card);
  return collections;
}

CardList CardManager::FilterBy(const CardList& cards, const std::vector<FilterCondition>& filters,
                               const CardSummaries& owned) {
  const auto meets = [&](const RWCardModel& card, FilterCondition filter) {
    switch (filter) {
      case FilterCondition::ALL:
        return true;
      case FilterCondition::HAVE:
        return owned.IsCardOwned(card.id);
      case FilterCondition::NEED:
        return !owned.IsCardOwned(card.id);
      case FilterCondition::DUPLICATE:
        return owned.CardsOwnedForCardModel(card) > 1;
      case FilterCondition::FUSION:
        return card.IsFusion();
      case FilterCondition::UNLOCKED:
        return owned.UnlockedCountForCardModel(card.id) > 0;
      case FilterCondition::UNLOCKED_DUPLICATE:
        return owned.UnlockedCountForCardModel(card.id) > 1;
    }
    return false;
  };
  CardList kept;
  std::ranges::copy_if(cards, std::back_inserter(kept), [&](const CardModel& card) {
    return std::ranges::all_of(filters, [&](FilterCondition filter) { return meets(*card, filter); });
  });
  return kept;
}
