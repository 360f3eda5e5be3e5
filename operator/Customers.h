#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/data/Json.h"

class RealtimeDatabase;
class Store;
struct Visitor;

// The players as the backend knows them, and what they own in countable things.
class Customers {
 public:
  // Ids of currencies.
  static constexpr const char *coins = "0", *gems = "4000", *spins = "2001", *goldSpins = "2002",
                              *tradeTokens = "3000", *seasonPoints = "4010";

  Customers(Store& store, RealtimeDatabase& database);

  // The customer id of an account; empty before its first session.
  std::string IdOf(const std::string& uid);
  // What else a new one is given: each feature adds its own.
  std::vector<std::function<void(const std::string& customer, int64_t now)>> welcomes;
  // Makes the customer, with a profile and the starting balances, when the account has none.
  std::string Enter(const std::string& uid, int64_t now);
  // What else ends when a player's account is deleted: each feature adds its own.
  std::vector<std::function<void(const std::string& customer, int64_t now)>> farewells;
  // Once the account is deleted. What others refer to stays, as matches and trades, without a name.
  void Leave(const std::string& uid, int64_t now);
  // Goes on with those of whom others had very much, or who left an operator that removed less.
  void FinishLeaving(int64_t now);
  // All that is kept for this player alone.
  void RemoveBelongings(const Visitor& player, int64_t now);
  // Before the sign-in a device tells who played there last. Whoever was signed out from elsewhere has left
  // their name behind, and only they could remove it.
  void ForgetOthersOn(const std::string& device, const std::string& customer, int64_t now);
  std::string UidOf(const std::string& customer);
  std::string NicknameOf(const std::string& customer);
  // By which others know the player, as the game has it.
  std::string ShownNameOf(const std::string& customer);
  // Refuses an unknown customer.
  void Require(const std::string& customer);

  // A player, that is: the operator's own are never free for a challenge.
  bool HasFriend(const std::string& customer);
  // Trades cost them no tokens.
  bool IsProTrader(const std::string& customer, int64_t now);
  // Each day begins with all of them.
  void FillTradeTokens(const std::string& customer, int64_t now);
  // Friends see when a player was there last.
  void See(const std::string& customer, int64_t now);

  std::string RankOf(const std::string& customer);
  int LevelOf(const std::string& customer);
  int64_t XpOf(const std::string& customer);
  // Experience, and the levels that it brings. Returns the player's total.
  int64_t GainXp(const std::string& customer, int64_t xp, int64_t now);
  std::function<void(const std::string& customer)> rankChanged;

  int64_t Balance(const std::string& customer, const std::string& currency);
  // What the game shows as its balances: numbers, and for trade tokens an object with "balance" and "max".
  Json Balances(const std::string& customer, const Json& currencies = {});
  void Pay(const std::string& customer, const std::string& currency, int64_t amount);
  // Refuses, with the error code for it, what the player can't afford.
  void Charge(const std::string& customer, const std::string& currency, int64_t amount);

  // Balances, cards, what can be claimed, or an address that was confirmed. The player's games ask anew when
  // this count moves: it may have been somebody else's doing.
  void PossessionsChanged(const std::string& customer);
  void AllPossessionsChanged();  // while the operator starts

  static constexpr int notEnoughCurrency = 402;

 private:
  // Those that tell before the sign-in that this player was there last.
  std::vector<std::string> DevicesGreeting(const std::string& customer);

  Store& store;
  RealtimeDatabase& database;
  std::vector<std::string> removals;  // of what each table keeps of a player
};
