#pragma once
#include <cstdint>
#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "operator/catalogue/Catalogue.h"

class Customers;
class Ownership;
class Store;

// Makes cards out of other cards: one out of nine duplicates, which takes its time in a slot, or a fusion
// card out of the ingredients of its formula. Until the new card is claimed the old ones are only locked.
//
//   Json match = workshop.Match(nineCodes);                            // {"formulaId": 101, "fuseTime": ...}
//   Json job = workshop.Craft(customer, 101, nineCodes, 6001, now);    // {"fusionId": 7, "dateReady": ...}
//   Json made = workshop.Claim(customer, 7, later);                    // {"products": {"card_model": ...}}
class Workshop {
 public:
  Workshop(Store& store, Ownership& ownership, Customers& customers,
           std::shared_ptr<const Catalogue> catalogue);

  Json Slots(const std::string& customer, int64_t now) const;
  Json Jobs(const std::string& customer, int64_t now) const;

  Json Match(const std::vector<std::string>& codes) const;
  // The generator is paid now and makes the job shorter; 0 for the free slot.
  Json Craft(const std::string& customer, int64_t formula, const std::vector<std::string>& codes,
             int generator, int64_t now);

  // What a fusion takes, with what the player has of it, and what it makes.
  Json Formula(const std::string& customer, int64_t formula) const;
  // Whether a fusion would take just these copies of each card. One that has begun takes nothing more.
  bool Takes(const std::string& customer, int64_t formula, const std::map<int, int>& ingredients) const;
  Json Fuse(const std::string& customer, int64_t formula, int64_t now);

  Json Claim(const std::string& customer, int64_t job, int64_t now);
  // Before it is ready; cards and generator come back.
  void Cancel(const std::string& customer, int64_t job, int64_t now);

 private:
  struct Job {
    int64_t id = 0, formula = 0, initiated = 0, ready = 0;
    int generator = 0;
    std::string slot;
    Json cards;  // by card id, with a list entry for each copy
  };

  Store& store;
  Ownership& ownership;
  Customers& customers;
  const std::shared_ptr<const Catalogue> catalogue;

  // One that was begun while the clock was ahead is ready: nobody can tell how long it has taken.
  std::vector<Job> JobsOf(const std::string& customer, int64_t now) const;
  Job Find(const std::string& customer, int64_t job, int64_t now) const;
  std::optional<Job> InSlot(const std::string& customer, const std::string& slot,
                            int64_t now = std::numeric_limits<int64_t>::max()) const;
  Json Start(const std::string& customer, Job job, int64_t now);
  void ChangeCards(const std::string& customer, const Job& job, int owned, int busy, int64_t now);
  const Catalogue::Card& CardMadeBy(int64_t formula) const;
  const Catalogue::Card& Draw(int64_t formula) const;
  static Json Describe(const Job& job);
};
