#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "operator/catalogue/Catalogue.h"

class Store;

// When each entry of the catalogue last changed, which is what a game asks for that wants to catch up. The
// store remembers what was published; whatever differs from that is new.
//
// A game that comes from its maker with a whole catalogue asks with that catalogue's edition in place of a
// moment. What the operator has published since is what it lacks; after an edition that the operator never
// had, it gets everything.
class Publication {
 public:
  Publication(Store& store, std::shared_ptr<const Catalogue> catalogue);

  // Made of all that the catalogue says, and below every moment.
  int64_t Edition() const { return edition; }

  // The next page of what changed after a moment, with the moment to go on from. An empty page is the last.
  Json Cards(int64_t after, const std::string& language) const;
  Json Collections(int64_t after, const std::string& language) const;
  Json Cosmetics(int64_t after, const std::string& language) const;

 private:
  struct Entry {
    int64_t modified;
    std::string key;
    Catalogue::Version version;
    std::function<Json(const std::string& language)> record;
  };
  using Entries = std::vector<Entry>;  // oldest change first

  Store& store;
  const std::shared_ptr<const Catalogue> catalogue;
  Entries cards, collections, cosmetics;
  int64_t edition = 0;

  void Publish(const std::string& kind, Entries& entries);
  int64_t MomentOf(int64_t momentOrEdition) const;
  Json Page(const Entries& entries, size_t pageSize, int64_t after, const std::string& language,
            const char* timestampName, const char* listName) const;
};
