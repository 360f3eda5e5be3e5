#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "engine/data/Json.h"
#include "operator/competition/Standings.h"

class Customers;
class Store;

// The matches that count: who plays whom, who won, and what that brings. Each player reports the start and
// the end.
class MatchBook {
 public:
  // What the game is told when its report contradicts one that counts already.
  static constexpr int youLost = 345, youWon = 346;
  static constexpr int isOver = 508;

  struct Match {
    std::string id, host, guest, status;  // STARTED, COMPLETED, VOID
    bool hostWon = false;
    Channel channel = Channel::Casual;
    bool isFriendly = false;  // brings nothing
    const std::string& OpponentOf(const std::string& customer) const {
      return host == customer ? guest : host;
    }
    bool WonBy(const std::string& customer) const { return hostWon == (host == customer); }
  };

  MatchBook(Store& store, Customers& customers, Standings& standings);

  // `report` is what the game says of the match. Returns what a win or a loss would bring.
  Json Start(const std::string& customer, const std::string& id, const Json& report, int64_t now);
  // Returns what the match brought, and the same again whenever it is asked again.
  Json End(const std::string& customer, const std::string& id, const Json& report, int64_t now);
  // Of a match that the customer plays in; refuses any other.
  Match Find(const std::string& customer, const std::string& id);
  void Void(const Match& match, const std::string& reason);

 private:
  struct Pay {
    int xp, coins, seasonPoints;
  };

  Store& store;
  Customers& customers;
  Standings& standings;

  std::optional<Match> Look(const std::string& id);
  bool Decide(const Match& match, const std::string& customer, const Json& report);
  Json Settle(const Match& match, const std::string& customer, bool won, int64_t now);
  Json Prospects(const std::string& customer, const std::string& opponent, Channel channel, int64_t now);
  // Pays at most what is left of the day's limit, and tells both.
  int64_t Earn(const std::string& customer, const std::string& kind, int64_t amount, int64_t now,
               Json& answer);
};
