#include "cards/filters/FilterHelper.h"

#include "account/Customer.h"
#include "cards/filters/AbilityCriteria.h"
#include "engine/data/Log.h"

namespace {

// A part of the query, and the values for its question marks.
struct Condition {
  std::string sql;
  SqlValues values;
};

constexpr const char* acquireTypes[] = {"normal", "limited", nullptr, "crafted", "level", "referral"};
constexpr const char* craftingAcquireTypes[] = {"normal", nullptr};  // null stands for ingredients of fusions

Condition CardType(const std::vector<int>& options, std::span<const char* const> types) {
  std::vector<std::string> chosen;
  bool ingredients = false;
  for (const int option : options) {
    if (option < 0 || static_cast<size_t>(option) >= types.size()) continue;
    if (const char* type = types[static_cast<size_t>(option)]) {
      chosen.emplace_back(type);
    } else {
      ingredients = true;
    }
  }
  return {ingredients ? "acquireType IN ? OR IFNULL(componentFormulaID, '') <> ''"
                      : "acquireType IN ? AND IFNULL(componentFormulaID, '') = ''",
          {chosen}};
}

Condition Range(const std::string& column, const std::vector<int>& values) {
  if (values.empty()) return {};
  return {column + " BETWEEN ? AND ?", {values.front(), values.back()}};
}

// An album stands for all that is in it.
void AddCollection(std::vector<int>& ids, const Shared<RWCollection>& collection) {
  if (!collection) return;
  if (!collection->IsAlbum()) return ids.push_back(collection->id);
  for (const auto& part : DatabaseManager::GetCollectionsForAlbum(collection->id)) ids.push_back(part->id);
}

std::vector<int> CollectionsChosen(const std::vector<int>& values) {
  constexpr int firstId = 10;
  std::vector<int> ids;
  for (const int id : values)
    if (id >= firstId) AddCollection(ids, DatabaseManager::GetCollection(id));
  return ids;
}

std::vector<int> AlbumsChosen(const std::vector<int>& values, const std::vector<std::string>& featuredCodes) {
  const CollectionList albums = FilterHelper::AlbumsWithCards();
  std::vector<int> ids, featured;
  bool onlyFeatured = false, anyAlbum = false;
  for (const int value : values) {
    if (value == FilterHelper::featuredMarker) {
      onlyFeatured = true;
    } else if (value >= 0 && static_cast<size_t>(value) < albums.size()) {
      anyAlbum = true;
      AddCollection(ids, albums[static_cast<size_t>(value)]);
    }
  }
  if (!onlyFeatured) return ids;
  for (const std::string& code : featuredCodes)
    AddCollection(featured, DatabaseManager::GetCollectionWithCode(code));
  if (!anyAlbum) return featured;
  std::erase_if(ids, [&](int id) { return std::ranges::find(featured, id) == featured.end(); });
  return ids;
}

Condition WithAbility(const FilterCriteria& criterion) {
  std::vector<int> ids;
  for (const CardModel& card : DatabaseManager::GetAllCards())
    if (HasAbilityFor(*card, criterion)) ids.push_back(card->id);
  return {"id IN ?", {ids}};
}

Condition AnyAbility(const FilterCriteria& criterion) {
  constexpr int some = 0, none = 1;
  if (criterion.values.empty()) return {};
  if (criterion.values.front() == some) return {"abilityText <> ''", {}};
  if (criterion.values.front() == none) return {"abilityText = ''", {}};
  return WithAbility(criterion);
}

// Empty when the criterion says nothing about cards.
Condition ConditionOf(const FilterCriteria& criterion, const std::vector<std::string>& featuredCollections) {
  const std::vector<int>& values = criterion.values;
  switch (criterion.criteriaEnum) {
    case Criteria::FAVOURITES:
    case Criteria::DUPLICATES:
    case Criteria::CMID:
    case Criteria::OWNED:
    case Criteria::PROTECTED:
      return {"id IN ?", {values}};
    case Criteria::CMID_NOT:
    case Criteria::UNOWNED:
    case Criteria::UNPROTECTED:
    case Criteria::NO_DUPLICATES:
    case Criteria::NO_FAVOURITES:
      return {"id NOT IN ?", {values}};
    case Criteria::CATEGORY:
      return {"cid IN ?", {AlbumsChosen(values, featuredCollections)}};
    case Criteria::COLLECTION:
      return {"cid IN ?", {CollectionsChosen(values)}};
    case Criteria::RARITY:
      return {"rarity IN ?", {values}};
    case Criteria::CARD_RANK:
      return {"cardRank IN ?", {values}};
    case Criteria::CARDTYPE:
      return CardType(values, acquireTypes);
    case Criteria::CARDTYPECRAFTING:
      return CardType(values, craftingAcquireTypes);
    case Criteria::POWER:
      return Range("power", values);
    case Criteria::ENERGY:
      return Range("energy", values);
    case Criteria::ABILITY:
      return AnyAbility(criterion);
    case Criteria::ABILITY_TRIGGER:
    case Criteria::ABILITY_TARGET:
    case Criteria::ABILITY_DURATION:
      return WithAbility(criterion);
    default:
      return {};
  }
}

}  // namespace

CardList FilterHelper::FilterCardsWithCriteria(const std::vector<FilterCriteria>& criteria,
                                               const std::vector<std::string>& featuredCollections) {
  Condition all;
  for (const FilterCriteria& criterion : criteria) {
    Condition next = ConditionOf(criterion, featuredCollections);
    if (next.sql.empty()) continue;
    all.sql += (all.sql.empty() ? "(" : " AND (") + next.sql + ")";
    std::ranges::move(next.values, std::back_inserter(all.values));
  }
  if (all.sql.empty()) return DatabaseManager::GetAllCards();
  LogInfo("sql string is: {}", all.sql);
  return DatabaseManager::SelectCards(all.sql, all.values);
}

std::vector<std::string> FilterHelper::FeaturedCollections() {
  std::vector<std::string> codes;
  if (const Customer* player = Customer::Instance())
    for (const FeaturedCollectionData& featured : player->leagueRules.featuredCollectionsV3)
      codes.push_back(featured.code);
  return codes;
}

std::vector<FilterCriteria> FilterHelper::ValuesOf(const FilterCriteriaDictionary& criteria) {
  std::vector<FilterCriteria> values;
  for (const auto& [name, criterion] : criteria) values.push_back(criterion);
  return values;
}

CollectionList FilterHelper::AlbumsWithCards() {
  CollectionList albums = DatabaseManager::GetAlbums();
  std::erase_if(albums, [](const auto& album) { return !DatabaseManager::DoesAlbumHaveAnyCards(album->id); });
  return albums;
}
