#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "operator/catalogue/Catalogue.h"

class Alerts;
class Customers;
class Identity;
class Ownership;
class RealtimeDatabase;
class Store;
class Texts;

// Offers of one player to another: some cards for some others. The offered ones are locked until the offer
// ends, in whatever way; an accepted one changes both albums at once.
//
//   const std::string id = trades.Offer({ada, bob, {1101}, {1205, 1205}}, "", now);
//   trades.Accept(id, bob, 0, now);
//
// What a player gets to read of a refusal is a key in its `custMessage`.
class Trades {
 public:
  enum class State { Open, Accepted, Rejected, Withdrawn, Expired, Countered };
  struct Trade {
    std::string creator, recipient;
    std::vector<int> given, requested;  // by the creator; a card stands there once for each copy
    std::string id = {};
    State state = State::Open;
    int64_t made = 0, ends = 0;
    int message = 0;  // of the answer
  };

  Trades(Store& store, RealtimeDatabase& database, Identity& identity, Ownership& ownership,
         Customers& customers, Alerts& alerts, const Texts& texts,
         std::shared_ptr<const Catalogue> catalogue);

  // Trading opens at a level, for accounts whose address is known to be the player's. Everybody else may be
  // one of an army, as accounts cost nothing: where players reach others, newcomers share places of their
  // own.
  bool IsOpenTo(const std::string& customer) const;
  // Who traded oddly may not for a while; 0 for everybody else.
  int64_t BanEnd(const std::string& customer) const;

  // `answered`: the recipient's own offer that this one takes the place of, or empty.
  std::string Offer(const Trade& offer, const std::string& answered, int64_t now);
  void Accept(const std::string& id, const std::string& customer, int message, int64_t now);
  void Reject(const std::string& id, const std::string& customer, int message, int64_t now);
  void Withdraw(const std::string& id, const std::string& customer, int64_t now);
  void Expire(int64_t now);
  // One has blocked the other.
  void EndBetween(const std::string& one, const std::string& other, int64_t now);
  void EndAllOf(const std::string& customer, int64_t now);  // who has left the game

  // Only the two know of it.
  Trade Find(const std::string& id, const std::string& customer) const;
  std::vector<Trade> OpenBy(const std::string& creator) const;
  std::vector<Trade> OpenFor(const std::string& recipient) const;
  std::vector<Trade> EndedOf(const std::string& customer) const;

  // As the game reads it, seen by one of the two.
  Json Describe(const Trade& trade, const std::string& customer, const std::string& locale) const;
  // How fair it is to give these cards for those.
  Json Judge(const std::vector<int>& given, const std::vector<int>& received,
             const std::string& locale) const;
  int64_t Worth(const std::vector<int>& cards) const;
  Json Messages(const std::string& locale) const;

 private:
  Store& store;
  RealtimeDatabase& database;
  Identity& identity;
  Ownership& ownership;
  Customers& customers;
  Alerts& alerts;
  const Texts& texts;
  const std::shared_ptr<const Catalogue> catalogue;

  std::vector<Trade> Select(const char* condition, const std::string& customer) const;
  Trade OpenTrade(const std::string& id, const std::string& customer, int64_t now) const;
  void End(const Trade& trade, State state, int message, int64_t now);
  void Require(const std::string& customer, const std::vector<int>& cards, int code,
               const char* custMessage) const;
  void PayToken(const std::string& customer, int64_t now);
};
