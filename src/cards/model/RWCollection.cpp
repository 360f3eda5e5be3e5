/*
 * Creates collections from sync arrays and reads their JSON texts. FromSyncArray names the
 * positions and lets FromJson fill the record through Members, so the names in its table must
 * match those used there; "abbreviation" ends up in code.
 */
#include "cards/model/RWCollection.h"

#include "cards/model/JsonDictionary.h"

namespace {

constexpr int defaultYear = 2018;

std::string Find(const std::string& object, std::string_view key) {
  const Json json = TryParseJson(object).value_or(Json());
  return JsonDictionary(json).GetString(key);
}

}  // namespace

RWCollection RWCollection::FromSyncArray(int id, const Json& array, int64_t maxTimestamp) {
  constexpr std::array names = {"name", "size", "abbreviation", "order", "parent", "assets", "attributes"};
  Json named = {{"id", id}, {"modified", maxTimestamp}};
  for (size_t i = 0; array.is_array() && i < std::min(array.size(), names.size()); ++i)
    named[names[i]] = array[i];
  return FromJson<RWCollection>(named);
}

void RWCollection::SetAttributes(std::string text) {
  attributes = std::move(text);
  // An empty text leaves the year as it was; a text without a year sets 2018.
  if (attributes.empty()) return;
  const Json json = TryParseJson(attributes).value_or(Json());
  const JsonDictionary values(json);
  year = values.GetInt("year", defaultYear);
  // The present description is its own fallback, so attributes without one don't erase it.
  description = values.GetString("description", description);
}

std::string RWCollection::GetAttribute(std::string_view key) const { return Find(attributes, key); }
std::string RWCollection::GetAsset(std::string_view key) const { return Find(assets, key); }
