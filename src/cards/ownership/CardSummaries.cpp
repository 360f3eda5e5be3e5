#include "cards/ownership/CardSummaries.h"

namespace {
constexpr auto all = [](const RWCardSummary&) { return true; };
constexpr auto owned = [](const RWCardSummary& card) { return card.count > 0; };
constexpr auto byCount = [](const RWCardSummary* card) { return card->count; };
}  // namespace

const RWCardSummary& CardSummaries::Of(int cmid) const {
  static const RWCardSummary none;
  const RWCardSummary* card = cardSummary.Find(cmid);
  return card ? *card : none;
}

template <class Condition>
std::vector<int> CardSummaries::Ids(const Condition& condition) const {
  std::vector<int> ids;
  for (const auto& [id, card] : cardSummary)
    if (condition(card)) ids.push_back(id);
  return ids;
}

template <class Condition, class Order>
std::vector<int> CardSummaries::Ids(const Condition& condition, const Order& order) const {
  std::vector<const RWCardSummary*> cards;
  for (const auto& [id, card] : cardSummary)
    if (condition(card)) cards.push_back(&card);
  std::ranges::stable_sort(cards, {}, order);
  std::vector<int> ids;
  for (const RWCardSummary* card : cards) ids.push_back(card->cmid);
  return ids;
}

int CardSummaries::OwnedCountForCollection(const CardList& cards) const {
  return static_cast<int>(
      std::ranges::count_if(cards, [this](const CardModel& card) { return IsCardOwned(card->id); }));
}
float CardSummaries::CardModelsPercentageCompletion(const CardList& cards) const {
  if (cards.empty()) return 0;
  return static_cast<float>(OwnedCountForCollection(cards)) / static_cast<float>(cards.size());
}
float CardSummaries::CollectionPercentageCompletion(int collectionId) const {
  return CardModelsPercentageCompletion(DatabaseManager::GetAllCardsInCollection(collectionId));
}

std::vector<int> CardSummaries::GetOwnedCMIDs() const { return Ids(owned, byCount); }
std::vector<int> CardSummaries::GetUnownedCMIDs() const {
  return Ids([](const RWCardSummary& card) { return card.count == 0; });
}
CardList CardSummaries::GetOwnedCardModels() const {
  return DatabaseManager::GetAllCardsWithIds(GetOwnedCMIDs());
}
std::vector<int> CardSummaries::GetCountSortedCMIDs() const { return Ids(all, byCount); }
std::vector<int> CardSummaries::GetDuplicateCMIDs() const {
  return Ids([](const RWCardSummary& card) { return card.count > 1; }, byCount);
}
std::vector<int> CardSummaries::GetUnlockedCMIDs() const {
  return Ids([](const RWCardSummary& card) { return card.Unlocked() > 0; });
}
std::vector<int> CardSummaries::GetUnlockedDuplicateCMIDs() const {
  return Ids([](const RWCardSummary& card) { return card.Unlocked() > 1; });
}
std::vector<int> CardSummaries::GetProtectedCMIDs() const {
  return Ids([](const RWCardSummary& card) { return card.count_protected > 0; });
}
std::vector<int> CardSummaries::GetDateReceivedSortedCMIDs() const {
  return Ids(owned, [](const RWCardSummary* card) { return -card->received; });
}
std::vector<int> CardSummaries::GetLastModifiedSortedCMIDs() const {
  return Ids(all, [](const RWCardSummary* card) { return -card->lastModified; });
}
std::vector<int> CardSummaries::GetNewCardCMIDs(int64_t now) const {
  return Ids([now](const RWCardSummary& card) { return card.IsCardNew(now); });
}

std::vector<int> CardSummaries::GetCMIDsByCount(const std::vector<int>& counts) const {
  constexpr int andMore = 5;
  std::vector<int> ids;
  for (const int count : counts) {
    const auto group = Ids([count](const RWCardSummary& card) {
      return count < andMore ? card.count == count : card.count >= count;
    });
    ids.insert(ids.end(), group.begin(), group.end());
  }
  return ids;
}

int CardSummaries::GetDuplicateCount(int cutoff) const {
  int spare = 0;
  for (const auto& [id, card] : cardSummary) {
    if (cutoff != -1 && spare >= cutoff) break;
    if (card.count >= 2) spare += card.count - 1;
  }
  return spare;
}

OrderedMap<int, int> CardSummaries::ProtectedAmong(const std::vector<int>& given) const {
  OrderedMap<int, int> copies;
  for (const int card : given) {
    const int kept = ProtectedCountForCardModel(card), spare = UnlockedCountForCardModel(card) - kept;
    const int missing = static_cast<int>(std::ranges::count(given, card)) - spare;
    if (kept > 0 && missing > 0) copies.insert_or_assign(card, std::min(missing, kept));
  }
  return copies;
}

std::vector<int> CardSummaries::LastAmong(const std::vector<int>& given) const {
  std::vector<int> cards;
  for (const int card : given) {
    const bool all = std::ranges::count(given, card) >= UnlockedCountForCardModel(card);
    if (all && std::ranges::find(cards, card) == cards.end()) cards.push_back(card);
  }
  return cards;
}

float CardSummaries::GetUpgradeProgress(int cmid) const {
  constexpr float least = 0.01f;
  const CardModel card = DatabaseManager::GetCardModel(cmid);
  if (!card || !card->IsComponent() || card->cardFamily.empty()) return 0;
  const CardList family = DatabaseManager::GetAllCardsWithinFamily(card->cardFamily);
  if (family.size() < 2) return 0;
  const auto higher =
      std::ranges::find_if(family, [&](const CardModel& other) { return other->cardRank > card->cardRank; });
  if (higher == family.end()) return 0;
  const RWCardSummary* own = GetCardSummary(cmid);
  const RWCardSummary* next = GetCardSummary((*higher)->id);
  if (!own || !next) return 0;
  if (own->count <= 0 || next->fusionNeed <= 0) return least;
  return static_cast<float>(own->count) / static_cast<float>(next->fusionNeed);
}
