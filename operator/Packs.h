#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "engine/data/OrderedMap.h"
#include "operator/catalogue/Catalogue.h"

class Customers;
class Ownership;
class RealtimeDatabase;
class Store;

// Packs of cards: given unopened, opened once. What there is to give stands in nodes/pack_model.json.
//
//   Json reward = host.packs.Reward(customer, 11, "league", now);  // {"pack": {"11": [42]}, "source": ...}
//   Json rows = host.packs.Open(customer, 42, now);                // [{"cmid": "1101", "xp": 5, ...}, ...]
class Packs {
 public:
  Packs(Store& store, RealtimeDatabase& database, Ownership& ownership, Customers& customers,
        std::shared_ptr<const Catalogue> catalogue);

  // Returns the new pack's id. Experience that is given besides comes once it is opened.
  int64_t Grant(const std::string& customer, int model, int64_t now, int xp = 0);
  Json Reward(const std::string& customer, int model, const std::string& source, int64_t now, int xp = 0);
  // As the game shows it: a localisation key without "LK_", and a file key.
  std::string NameOf(int model) const;
  std::string PictureOf(int model) const;
  // What a pack holds: so many cards, one of them of this tier or better, and for each tier how many in a
  // hundred are of it.
  struct Promise {
    using Currencies = OrderedMap<std::string, std::vector<int>>;
    int cards = 0, atLeast = 0;
    std::vector<double> chances;
    std::string album;      // that all its cards are of; empty for any
    Currencies currencies;  // at least and at most so much of each
    int LeastOf(const std::string& currency) const {
      const auto* range = currencies.Find(currency);
      return range ? range->at(0) : 0;
    }
  };
  Promise PromiseOf(int model) const;
  // The one with cards of this album.
  int ModelFor(const std::string& album) const;
  // What was in it. Opened again, it shows the same and gives nothing more.
  Json Open(const std::string& customer, int64_t pack, int64_t now);

 private:
  Store& store;
  RealtimeDatabase& database;
  Ownership& ownership;
  Customers& customers;
  const std::shared_ptr<const Catalogue> catalogue;

  Json Draw(const std::string& customer, int model) const;
  std::vector<std::vector<int>> CardsByTier(const std::string& album, size_t tiers, int leastTier) const;
  int DrawCard(const std::string& album, const Json& odds, int leastTier) const;
  // A card that isn't found in packs otherwise, if possible one that the player lacks.
  int SpecialCard(const std::string& customer, const std::string& source) const;
  void Give(const std::string& customer, const Json& rows, int64_t xp, int64_t now);
};
