#pragma once
#include <cstdint>
#include <map>
#include <mutex>
#include <string>

#include "operator/Message.h"
#include "operator/Shares.h"
#include "operator/rooms/MatchRoomHall.h"

class Connections;

// Match rooms for the players on the operator's connections. Asks neither the store nor the operator's lock,
// so a move reaches the opponent at once. May be called from any thread.
class MatchRoomDesk {
 public:
  // `isShared`: with strangers, of whom each gets only a share of its time.
  MatchRoomDesk(Connections& connections, bool isShared);

  void Enter(const std::string& connection, const std::string& customer, const std::string& version,
             std::set<std::string> avoided, std::string nickname);
  void Avoid(const std::string& one, const std::string& other, bool avoid);
  void Rename(const std::string& customer, const std::string& nickname);
  // {"first": 12, "requests": [...]}: what the hall takes, numbered from 0 since the player entered. What was
  // taken before is passed over, so that a player whose answer got lost can simply ask again.
  Response Take(const std::string& connection, const std::string& body, int64_t now);
  void Lose(const std::string& connection, int64_t now);
  void Expire(int64_t now);

  // The match of the two in a room begins; false when one of them has gone meanwhile.
  bool Begin(const std::string& room, MatchRecord::Terms terms, int64_t now);
  // What happened in a match between two players; empty when no room knows it.
  std::optional<MatchRecord> Record(const std::string& room);
  void ForgetRecord(const std::string& room);
  void Forgive(int64_t silence, int64_t now);

 private:
  struct Guest {
    std::string customer;
    int64_t taken = 0;  // requests
  };

  const bool isShared;
  std::mutex mutex;
  std::map<std::string, Guest> guests;  // by connection
  Shares shares;
  MatchRoomHall hall;

  Response Take(const std::string& connection, Guest& guest, const std::string& body, int64_t now);
};
