#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "operator/catalogue/Catalogue.h"

class Customers;
class Store;

// Which cards and cosmetics a player owns, and what the copies of a card are busy with.
//
//   host.ownership.ChangeCards(customer, 1101, {.count = 1}, now);                  // opened in a pack
//   host.ownership.ChangeCards(customer, 1101, {.locked = 2, .trading = 2}, now);   // offered
//   host.ownership.GiveCosmetic(customer, "avatar_wolf");
class Ownership {
 public:
  struct Copies {
    int count = 0;
    int locked = 0;  // for any reason, those below included
    int protectedCopies = 0;
    int trading = 0;
    int fusing = 0;
    int Free() const { return count - locked; }
  };

  // Whether a fusion has begun and holds all that it takes. Set by the workshop.
  std::function<bool(const std::string& customer, int64_t formula)> isFusing;
  std::function<void(const std::string& customer, int card, int64_t now)> lost;  // the last copy

  Ownership(Store& store, Customers& customers, std::shared_ptr<const Catalogue> catalogue);

  // The cards that every new player finds.
  void Welcome(const std::string& customer, int64_t now);
  Copies Cards(const std::string& customer, int card) const;
  // Adds to each number. Refuses what the player doesn't have to give.
  void ChangeCards(const std::string& customer, int card, const Copies& change, int64_t now);
  // Games know how far each fusion is until a card of it changes. With other formulas all of that is news.
  void TellOfFusions(int64_t now);
  // All cards of the player that changed after a moment.
  Json CardSummary(const std::string& customer, int64_t after) const;

  void GiveCosmetic(const std::string& customer, const std::string& key);
  // Given, reached by level, or everybody's.
  bool HasCosmetic(const std::string& customer, const std::string& key) const;
  // Without what everybody has.
  Json Cosmetics(const std::string& customer) const;
  // Whether it is one of that type, and the player's: "avatar", "background".
  bool HasCosmetic(const std::string& customer, const std::string& key, std::string_view type) const;
  const Catalogue::Cosmetic* FindCosmetic(const std::string& key) const;

 private:
  Store& store;
  Customers& customers;
  const std::shared_ptr<const Catalogue> catalogue;

  Json FusionProgress(const std::string& customer, const Catalogue::Card& card) const;
};
