#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "engine/data/Json.h"

class Customers;
class RealtimeDatabase;
class Store;

// What players are told that others did, or what they have reached themselves. It lies in the live database
// until they remove it.
//
//   host.alerts.Send(other, {.type = Alerts::TradeOffered, .sender = call.customerId, .listing = trade},
//   call.now);
class Alerts {
 public:
  enum Type {
    TradeOffered = 8,
    TradeAccepted = 9,
    TradeRejected = 10,
    TradeCountered = 11,
    FriendRequest = 12,
    FriendAccepted = 13,
    ReferralUsed = 14,
    TaskProgress = 15,
  };
  struct Alert {
    Type type;
    std::string sender;          // a customer; none for what a player has reached
    std::string listing;         // the trade that it is about
    Json tasks = Json::array();  // of a TaskProgress
  };

  Alerts(Store& store, RealtimeDatabase& database, Customers& customers);

  // Takes the place of the one before from the same player about the same thing, so that nobody can flood
  // another by doing and undoing it.
  void Send(const std::string& customer, const Alert& alert, int64_t now);
  // The last one from this player about the same thing.
  std::optional<std::string> Find(const std::string& customer, const std::string& sender,
                                  const std::string& listing = {}) const;
  // A request or an offer that the player was told of needs no answer any more, wherever it was given.
  void Settle(const std::string& customer, const std::string& sender, const std::string& listing,
              int64_t now);
  // Others read the sender's new name also in what is there already: if that is very much, in the newest.
  void Rename(const std::string& sender, const std::string& nickname, int64_t now);
  // Who has left the game waits for no answer, and isn't named any more. Of very much, the newest comes
  // first; called again, it goes on.
  void SettleAllFrom(const std::string& sender, int64_t now);
  // By this clock: a device's may be wrong by years. Of very many, the newest stay.
  void ForgetOld(const std::string& customer, int64_t now);

 private:
  Store& store;
  RealtimeDatabase& database;
  Customers& customers;
};
