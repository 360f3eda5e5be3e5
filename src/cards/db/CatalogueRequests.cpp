#include "cards/db/CatalogueRequests.h"

#include <algorithm>

#include "account/Customer.h"
#include "app/LocalisationManager.h"
#include "cards/db/DatabaseManager.h"
#include "engine/data/Log.h"
#include "engine/data/Unicode.h"

namespace {

int ReadId(const std::string& text) {
  if (const auto id = ToNumber(text)) return *id;
  throw DataError("no id: " + text);
}

template <class T>
std::vector<T> ReadAll(const Json& list, int64_t maxTimestamp) {
  std::vector<T> records;
  records.reserve(list.size());
  for (const auto& [id, array] : list.items()) {
    if (!array.is_array()) throw DataError("expected a list", id);
    records.push_back(T::FromSyncArray(ReadId(id), array, maxTimestamp));
  }
  return records;
}

}  // namespace

struct CataloguePagesRequest::PageRequest : BackendRequest<Json> {
  PageRequest(const char* listName, int64_t modified, const std::string& language)
      : BackendRequest(WebRequest::Get("album/{}/modifiedAfter/{}", listName, modified).In(language)) {}
};

void CataloguePagesRequest::Ask() { asked = Send<PageRequest>(listName, currentTimestamp, language); }

Routine CataloguePagesRequest::FetchPages() {
  complete = false;
  while (!complete) {
    if (!asked) Ask();
    const Sent<PageRequest> sent = *std::exchange(asked, std::nullopt);
    const auto page = co_await sent;
    if (!page->succeeded) co_return;
    try {
      ReadPage(page->answer);
    } catch (const DataError& error) {
      LogError("A page of {} makes no sense: {}", listName, error.what());
      co_return;
    }
  }
}

void CataloguePagesRequest::ReadPage(const Json& page) {
  const Json* list = FindMember(page, listName);
  const int64_t maxTimestamp = ValueOr(page, "maxTimestamp", currentTimestamp);
  if (list) ReadEntries(*list, maxTimestamp);
  // Time that stands still would bring the same page for ever.
  complete = !list || list->empty() || maxTimestamp <= currentTimestamp;
  currentTimestamp = std::max(currentTimestamp, maxTimestamp);
}

void CardModelDataRequest::ReadEntries(const Json& list, int64_t maxTimestamp) {
  for (RWCardModel& card : ReadAll<RWCardModel>(list, maxTimestamp)) {
    const int id = card.id;
    if (card.status == RWCardModel::publishedStatus) {
      std::erase(cmidsToDelete, id);
      cardModels.insert_or_assign(id, std::move(card));
    } else {
      cardModels.erase(id);
      cmidsToDelete.push_back(id);
    }
  }
}

void CollectionDataRequest::ReadEntries(const Json& list, int64_t maxTimestamp) {
  for (RWCollection& collection : ReadAll<RWCollection>(list, maxTimestamp)) {
    const int id = collection.id;
    collections.insert_or_assign(id, std::move(collection));
  }
}

void NonConRequest::Read(const Json& json) {
  const int64_t modified = ValueOr(json, "currentTimestamp", int64_t{0});
  const Json* nonCons = FindMember(json, "noncon");
  if (!nonCons) return;
  for (auto& [key, nonCon] : FromJson<OrderedMap<std::string, TQNonCon>>(*nonCons)) {
    if (nonCon.assets.empty() && nonCon.attributes.empty()) continue;
    nonCon.key = key;
    nonCon.modified = modified;
    answer.push_back(std::move(nonCon));
  }
}

void NonConOwnedRequest::Succeeded() {
  Customer* player = Customer::Instance();
  if (!player) return;
  std::vector<std::string>& owned = player->ownedNonConsumableIds;
  const auto add = [&](const std::string& key) {
    if (std::ranges::find(owned, key) == owned.end()) owned.push_back(key);
  };
  for (const std::string& key : answer) add(key);
  for (const auto& classic : DatabaseManager::GetNonConsWithCategory("Classic")) add(classic->key);
}

CardModelDYKRequest::CardModelDYKRequest(const RWCardModel& card)
    : BackendRequest(
          WebRequest::Get("album/card/dyk/{}", card.code).In(LocalisationManager::Get().languageKey)),
      card(card.id),
      language(LocalisationManager::Get().languageKey) {}

void CardModelDYKRequest::Succeeded() {
  if (language == LocalisationManager::Get().languageKey) DatabaseManager::KeepDYKText(card, answer);
}
