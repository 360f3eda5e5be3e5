// The part of DatabaseManager that is kept in memory: cards, albums and collections, cosmetics.
#include <unordered_set>

#include "cards/db/DatabaseManager.h"
#include "engine/data/Random.h"
#include "engine/data/Unicode.h"

namespace {

constexpr int unpublishedStatus = 1;

template <class T, class Condition>
SharedList<T> Where(const SharedList<T>& all, const Condition& condition) {
  SharedList<T> found;
  std::ranges::copy_if(all, std::back_inserter(found), [&](const Shared<T>& row) { return condition(*row); });
  return found;
}

template <class T, class Condition>
Shared<T> First(const SharedList<T>& all, const Condition& condition) {
  const auto found = std::ranges::find_if(all, [&](const Shared<T>& row) { return condition(*row); });
  return found == all.end() ? nullptr : *found;
}

template <class Map, class Key>
auto Find(const Map& map, const Key& key) {
  const auto found = map.find(key);
  return found == map.end() ? typename Map::mapped_type() : found->second;
}

CollectionList InOrder(CollectionList list) {
  std::ranges::stable_sort(list, {}, [](const auto& collection) { return collection->order; });
  return list;
}

template <class T>
std::unordered_set<T> SetOf(std::span<const T> values) {
  return {values.begin(), values.end()};
}
template <class T>
std::unordered_set<T> SetOf(const std::vector<T>& values) {
  return {values.begin(), values.end()};
}

CardModel PickOne(const CardList& cards) { return cards.empty() ? nullptr : Chance().Pick(cards); }

}  // namespace

// --- Cards ---

void DatabaseManager::InsertCards(const std::vector<RWCardModel>& cards) {
  if (cards.empty()) return;
  Transaction([&] {
    for (const RWCardModel& card : cards)
      if (card.status != unpublishedStatus) dbManager().Upsert(card);
  });
}

void DatabaseManager::InsertIfNotExist_CardModel(const RWCardModel& card) {
  Transaction([&] { dbManager().Upsert(card); });
}

void DatabaseManager::DeleteAllCards() {
  Transaction([] { dbManager().Execute("DELETE FROM RWCardModel"); });
}
void DatabaseManager::DeleteCards(const std::vector<int>& ids) {
  Transaction([&] { dbManager().Execute("DELETE FROM RWCardModel WHERE id IN ?", ids); });
}
void DatabaseManager::DeleteCards(const CardList& cards) {
  std::vector<int> ids;
  for (const CardModel& card : cards) ids.push_back(card->id);
  DeleteCards(ids);
}
void DatabaseManager::DeleteCard(const RWCardModel& card) { DeleteCards(std::vector{card.id}); }

CardModel DatabaseManager::GetCardModel(int id) { return Find(Cards()->byId, id); }
CardModel DatabaseManager::GetCardModelWithCode(const std::string& code) {
  return Find(Cards()->byCode, code);
}
std::string DatabaseManager::GetDYKText(int id) {
  return dbManager().Scalar<std::string>("SELECT dyk FROM RWCardModel WHERE id = ?", id);
}
void DatabaseManager::KeepDYKText(int id, const std::string& text) {
  dbManager().Execute("UPDATE RWCardModel SET dyk = ? WHERE id = ?", text, id);
}
CardList DatabaseManager::GetAllCards() { return Cards()->all; }

CardList DatabaseManager::GetAllCardsInCollection(int collectionId) {
  return Where(Cards()->all, [&](const RWCardModel& card) { return card.cid == collectionId; });
}
CardList DatabaseManager::GetAllCardsInAlbum(const std::string& albumCode) {
  return Where(Cards()->all, [&](const RWCardModel& card) { return card.albumKey == albumCode; });
}
CardList DatabaseManager::GetAllCardsWithName(const std::string& part) {
  return Where(Cards()->all, [&](const RWCardModel& card) { return ContainsIgnoringCase(card.name, part); });
}
CardList DatabaseManager::GetAllCardsWithIds(const std::vector<int>& ids) {
  const auto wanted = SetOf(ids);
  return Where(Cards()->all, [&](const RWCardModel& card) { return wanted.contains(card.id); });
}
CardList DatabaseManager::GetAllCardsWithIds(const std::vector<std::string>& ids) {
  const auto wanted = SetOf(ids);
  return Where(Cards()->all,
               [&](const RWCardModel& card) { return wanted.contains(std::to_string(card.id)); });
}
CardList DatabaseManager::GetAllCardsWithCodes(const std::vector<std::string>& codes) {
  const auto wanted = SetOf(codes);
  return Where(Cards()->all, [&](const RWCardModel& card) { return wanted.contains(card.code); });
}
CardList DatabaseManager::GetAllFusionCards() {
  return Where(Cards()->all, [](const RWCardModel& card) { return card.IsFusion(); });
}
CardList DatabaseManager::GetAllCardsWithinFamily(const std::string& family) {
  return Where(Cards()->all, [&](const RWCardModel& card) { return card.cardFamily == family; });
}

CardModel DatabaseManager::GetRandomCardModelWithRarity(int rarity, const std::vector<int>& excludedIds) {
  const auto excluded = SetOf(excludedIds);
  return PickOne(Where(Cards()->all, [&](const RWCardModel& card) {
    return card.rarity == rarity && card.acquireType != "level" && !excluded.contains(card.id);
  }));
}

CardModel DatabaseManager::GetRandomCardModelWithStrengthValue(float strength,
                                                               const std::vector<int>& excludedIds) {
  const auto excluded = SetOf(excludedIds);
  const CardList cards = Where(Cards()->all, [&](const RWCardModel& card) {
    return card.acquireType != "level" && card.acquireType != "referral" && !excluded.contains(card.id);
  });
  const double least = double{strength} * 0.8, greatest = double{strength} * 1.2;
  const auto equal = [&](const RWCardModel& card) { return card.matchValue == strength; };
  const auto alike = [&](const RWCardModel& card) {
    return card.matchValue >= least && card.matchValue <= greatest;
  };
  if (CardModel card = PickOne(Where(cards, equal))) return card;
  if (CardModel card = PickOne(Where(cards, alike))) return card;
  return PickOne(cards);
}

CardList DatabaseManager::CardsInOrder(const std::vector<int>& ids) {
  const auto rows = Cards();
  CardList cards;
  cards.reserve(ids.size());
  for (const int id : ids)
    if (CardModel card = Find(rows->byId, id)) cards.push_back(std::move(card));
  return cards;
}

// --- Albums and collections ---

void DatabaseManager::InsertCollections(bool clearExisting, const std::vector<RWCollection>& collections) {
  Transaction([&] {
    if (clearExisting) DeleteAllCollections();
    for (const RWCollection& collection : collections) dbManager().Upsert(collection);
  });
}
void DatabaseManager::DeleteAllCollections() {
  Transaction([] { dbManager().Execute("DELETE FROM RWCollection"); });
}
void DatabaseManager::DeleteAllCardsAndCollections() {
  Transaction([] {
    DeleteAllCollections();
    DeleteAllCards();
  });
}

Shared<RWCollection> DatabaseManager::GetCollection(int id) { return Find(Collections()->byId, id); }
Shared<RWCollection> DatabaseManager::GetCollectionWithName(const std::string& name) {
  return First(Collections()->all, [&](const RWCollection& collection) { return collection.name == name; });
}
Shared<RWCollection> DatabaseManager::GetCollectionWithCode(const std::string& code) {
  return Find(Collections()->byCode, code);
}
CollectionList DatabaseManager::GetCollections() {
  return Where(Collections()->all, [](const RWCollection& collection) { return !collection.IsAlbum(); });
}
CollectionList DatabaseManager::GetCollectionsWithCards() {
  return Where(Collections()->all,
               [](const RWCollection& collection) { return !collection.IsAlbum() && collection.size > 0; });
}
CollectionList DatabaseManager::GetAlbums() { return GetCollectionsForAlbum(0); }
CollectionList DatabaseManager::GetAlbums2019() {
  return Where(GetAlbums(), [](const RWCollection& album) { return album.year == 2019; });
}
CollectionList DatabaseManager::GetCollectionsForAlbum(int albumId) {
  return InOrder(Where(Collections()->all,
                       [&](const RWCollection& collection) { return collection.parent == albumId; }));
}
bool DatabaseManager::DoesAlbumHaveAnyCards(int albumId) {
  return First(Collections()->all, [&](const RWCollection& collection) {
           return collection.parent == albumId && collection.size > 0;
         }) != nullptr;
}
bool DatabaseManager::DoesCollectionHaveAnyCards(int collectionId) {
  const auto collection = GetCollection(collectionId);
  return collection && collection->size > 0;
}

// --- Cosmetics ---

void DatabaseManager::InsertNonCons(const std::vector<TQNonCon>& nonCons) {
  if (nonCons.empty()) return;
  Transaction([&] {
    for (const TQNonCon& nonCon : nonCons) dbManager().Upsert(nonCon);
  });
}

NonConList DatabaseManager::GetAllNonCons() { return NonCons()->all; }
Shared<TQNonCon> DatabaseManager::GetNonConWithKey(const std::string& key) {
  return Find(NonCons()->byCode, key);
}
Shared<TQNonCon> DatabaseManager::GetNonConWithId(int id) { return Find(NonCons()->byId, id); }
Shared<TQNonCon> DatabaseManager::GetNonConWithFileKey(const std::string& fileKey) {
  return First(NonCons()->all, [&](const TQNonCon& nonCon) { return nonCon.filekey == fileKey; });
}
NonConList DatabaseManager::GetNonConsWithCategory(const std::string& category) {
  return Where(NonCons()->all, [&](const TQNonCon& nonCon) { return nonCon.category == category; });
}
NonConList DatabaseManager::GetNonConsWithType(const std::string& type) {
  return Where(NonCons()->all, [&](const TQNonCon& nonCon) { return nonCon.type == type; });
}
NonConList DatabaseManager::GetOwnedNonConsWithCategory(const std::string& category,
                                                        std::span<const std::string> owned) {
  const auto keys = SetOf(owned);
  return Where(GetNonConsWithCategory(category),
               [&](const TQNonCon& nonCon) { return keys.contains(nonCon.key); });
}
NonConList DatabaseManager::GetOwnedNonCons(const std::string& type, std::span<const std::string> owned) {
  const auto keys = SetOf(owned);
  return Where(GetNonConsWithType(type), [&](const TQNonCon& nonCon) { return keys.contains(nonCon.key); });
}
