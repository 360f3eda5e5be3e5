#pragma once
#include <cstdint>
#include <map>
#include <mutex>
#include <string>

#include "operator/Message.h"
#include "operator/rooms/MatchRoomHall.h"

class Connections;

// Match rooms for the players on the operator's connections. Asks neither the store nor the operator's lock,
// so a move reaches the opponent at once. May be called from any thread.
class MatchRoomDesk {
 public:
  explicit MatchRoomDesk(Connections& connections);

  void Enter(const std::string& connection, const std::string& customer, const std::string& version,
             std::set<std::string> avoided, std::string nickname);
  void Avoid(const std::string& one, const std::string& other, bool avoid);
  void Rename(const std::string& customer, const std::string& nickname);
  // {"first": 12, "requests": [...]}: what the hall takes, numbered from 0 since the player entered. What was
  // taken before is passed over, so that a player whose answer got lost can simply ask again. So can one
  // whose requests take long, for the rest of them.
  Response Take(const std::string& connection, const std::string& body, int64_t now);
  // The same for a thread that can't wait: empty while somebody else is heard.
  std::optional<Response> TakeAtOnce(const std::string& connection, const std::string& body, int64_t now);
  void Lose(const std::string& connection, int64_t now);
  void Expire(int64_t now);

  void Report(const std::string& room, const std::string& customer, int64_t now);
  // The match of the two in a room begins; false when one of them has gone meanwhile.
  bool Begin(const std::string& room, MatchRecord::Terms terms, int64_t now);
  // What happened in a match between two players; empty when no room knows it.
  std::optional<MatchRecord> Record(const std::string& room);
  void ForgetRecord(const std::string& room);
  void Forgive(int64_t silence, int64_t now);

 private:
  std::mutex mutex;
  std::map<std::string, int64_t> taken;  // how many requests over each connection
  MatchRoomHall hall;

  Response Hear(const std::string& connection, const std::string& body, int64_t now);
};
