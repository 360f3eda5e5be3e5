#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/Json.h"

class DataPath;
class Ownership;
class RealtimeDatabase;
class Store;

// The posts that all players see. They write them to the database themselves, and the operator sees to it
// that nobody stays on top, or fills the board, or offers a card that they don't have.
class TradingBoard {
 public:
  enum Kind { Wish, Offer, LookForFriends };  // of posts, as the game numbers them

  TradingBoard(Store& store, RealtimeDatabase& database, Ownership& ownership);

  // Whether the player may post this now. It takes the place of their oldest post when they have many, and
  // of the oldest of all when the board is full: newcomers, who may be an army, only make room for each
  // other.
  bool Take(const std::string& customer, bool isNewcomer, const DataPath& place, const Json& post,
            int64_t now);
  // For the operator's own players, who have some places for posts about cards, and for some about friends.
  void Post(const std::string& customer, int64_t place, const Json& post, int64_t now);
  // Posts bear their author's present name.
  void Rename(const std::string& customer, const std::string& nickname, int64_t now);
  void RemoveAllOf(const std::string& customer, int64_t now);
  // What the player posted about this card: it is gone, or has been found.
  void End(Kind kind, const std::string& customer, int card, int64_t now);

 private:
  Store& store;
  RealtimeDatabase& database;
  Ownership& ownership;

  void Keep(const std::string& customer, const std::string& place, const Json& post, int64_t now,
            bool isNewcomer = false);
  std::vector<std::string> PlacesBy(const std::string& customer) const;
  void Remove(const std::string& place, int64_t now);
};
