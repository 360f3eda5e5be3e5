#include "operator/catalogue/Publication.h"

#include <algorithm>

#include "operator/Store.h"

namespace {
constexpr size_t pageSize = 100;
constexpr int64_t firstMoment = 1'000'000'000'000;  // in 2001; below it stand editions
}  // namespace

Publication::Publication(Store& store, std::shared_ptr<const Catalogue> given)
    : store(store), catalogue(std::move(given)) {
  store.Define(R"(
    CREATE TABLE IF NOT EXISTS publishedRecord (
      kind TEXT, key TEXT, version INTEGER NOT NULL, modified INTEGER NOT NULL, PRIMARY KEY (kind, key))
      WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS publishedEdition (edition INTEGER PRIMARY KEY, published INTEGER NOT NULL))");
  const auto list = [this](const auto& records, const auto& keyOf) {
    Entries entries;
    for (const auto& record : records)
      entries.push_back(
          {0, keyOf(*record), record->version, [this, &record = *record](const std::string& language) {
             return catalogue->Record(record, language);
           }});
    return entries;
  };
  const auto id = [](const auto& record) { return std::to_string(record.id); };
  cards = list(catalogue->Cards(), id);
  collections = list(catalogue->Collections(), id);
  for (const Catalogue::Cosmetic& cosmetic : catalogue->Cosmetics())
    cosmetics.push_back({0, cosmetic.key, cosmetic.version, [this, &cosmetic](const std::string& language) {
                           return catalogue->Record(cosmetic, language);
                         }});

  Store::Change change(store);
  Publish("card", cards);
  Publish("collection", collections);
  Publish("cosmetic", cosmetics);
  uint64_t hash = 0;
  int64_t newest = 0;
  for (const Entries* entries : {&cards, &collections, &cosmetics}) {
    for (const Entry& entry : *entries) {
      newest = std::max(newest, entry.modified);
      hash += static_cast<uint64_t>(entry.version) * 0x9E3779B97F4A7C15u;  // in whatever order they come
    }
  }
  edition = 1 + static_cast<int64_t>(hash % (firstMoment - 1));
  store.Run("INSERT OR REPLACE INTO publishedEdition VALUES (?, ?)", edition, newest);
  change.Keep();
}

// A page ends with a date, therefore no more entries than fit on one may share a date.
void Publication::Publish(const std::string& kind, Entries& entries) {
  const auto newest = store.Value<int64_t>("SELECT max(modified) FROM publishedRecord WHERE kind = ?", kind);
  int64_t date = std::max({firstMoment, catalogue->Written(), newest.value_or(0) + 1});
  size_t sameDate = 0;
  for (Entry& entry : entries) {
    const auto known = store.Value<int64_t>(
        "SELECT modified FROM publishedRecord WHERE kind = ? AND key = ? AND version = ?", kind, entry.key,
        entry.version);
    if (known) {
      entry.modified = *known;
      continue;
    }
    if (sameDate++ == pageSize) {
      ++date;
      sameDate = 1;
    }
    entry.modified = date;
    store.Run("INSERT OR REPLACE INTO publishedRecord VALUES (?, ?, ?, ?)", kind, entry.key, entry.version,
              date);
  }
  std::ranges::stable_sort(entries, {}, &Entry::modified);
}

Json Publication::Cards(int64_t after, const std::string& language) const {
  return Page(cards, pageSize, after, language, "maxTimestamp", "cardModels");
}

Json Publication::Collections(int64_t after, const std::string& language) const {
  return Page(collections, pageSize, after, language, "maxTimestamp", "collections");
}

// The game asks for cosmetics only once, so they come on one page.
Json Publication::Cosmetics(int64_t after, const std::string& language) const {
  return Page(cosmetics, cosmetics.size(), after, language, "currentTimestamp", "noncon");
}

int64_t Publication::MomentOf(int64_t momentOrEdition) const {
  if (momentOrEdition >= firstMoment) return momentOrEdition;
  return store.Value<int64_t>("SELECT published FROM publishedEdition WHERE edition = ?", momentOrEdition)
      .value_or(0);
}

Json Publication::Page(const Entries& entries, size_t pageSize, int64_t momentOrEdition,
                       const std::string& language, const char* timestampName, const char* listName) const {
  const int64_t after = MomentOf(momentOrEdition);
  Json list = Json::object();
  int64_t date = after;
  for (auto entry = std::ranges::upper_bound(entries, after, {}, &Entry::modified); entry != entries.end();
       ++entry) {
    if (list.size() >= pageSize && entry->modified != date) break;
    AppendMember(list, entry->key, entry->record(language));
    date = entry->modified;
  }
  return {{timestampName, date}, {listName, std::move(list)}};
}
