#include "cards/db/CatalogueRequests.h"

#include <charconv>

#include "engine/data/Log.h"

namespace {

int ReadId(const std::string& text) {
  int id = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), id);
  if (error != std::errc() || end != text.data() + text.size()) throw DataError("no id: " + text);
  return id;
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

Routine CataloguePagesRequest::FetchPages() {
  complete = false;
  do {
    co_await MakeRequest(WebRequest::Get(AddressPath(fmt::runtime(path), currentTimestamp)));
  } while (succeeded && !complete);
}

void CataloguePagesRequest::HandleRequestSuccess(const WebRequest& request) {
  ReadPage(ParseJson(request.text));
}

void CataloguePagesRequest::HandleRequestError(const WebRequest&) { LogError("Error is: {}", error.message); }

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

Routine NonConRequest::GetNonCons() { co_await MakeRequest(WebRequest::Get("noncon")); }
Routine NonConRequest::GetModifiedNonCons(int64_t modified) {
  co_await MakeRequest(WebRequest::Get(AddressPath("noncon/modifiedAfter/{}", modified)));
}

void NonConRequest::HandleRequestSuccess(const WebRequest& request) {
  const Json answer = ParseJson(request.text);
  currentTimestamp = ValueOr(answer, "currentTimestamp", currentTimestamp);
  const Json* nonCons = FindMember(answer, "noncon");
  if (!nonCons) return;
  for (auto& [key, nonCon] : FromJson<OrderedMap<std::string, TQNonCon>>(*nonCons)) {
    if (nonCon.assets.empty() && nonCon.attributes.empty()) continue;
    nonCon.key = key;
    nonCon.modified = currentTimestamp;
    nonConsList.push_back(std::move(nonCon));
  }
}

Routine CardModelDYKRequest::FetchDYKTextForCardModel(std::string code) {
  co_await MakeRequest(WebRequest::Get(AddressPath("album/card/dyk/{}", code)));
}
void CardModelDYKRequest::HandleRequestSuccess(const WebRequest& request) {
  text = FromJson<std::string>(ParseJson(request.text));
}
void CardModelDYKRequest::HandleRequestError(const WebRequest&) { LogError("Error is: {}", error.message); }
