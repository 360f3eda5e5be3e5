#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Json.h"

class Customers;
class Standings;
class Store;

// What players have done, as far as the operator has seen it. The game reports it for quests and
// achievements, and tells more than anybody else knows; but nobody has done what never happened:
//
//   deeds.Saw(customer, "craft");                             // where it happens
//   const Json report = deeds.Confirm(customer, events, now);  // what of a report can be true
//
// Each deed is reported once, at whatever time. So is each match: it brings no more than can be played in it.
class Deeds {
 public:
  struct Matches {
    int played = 0, won = 0;
  };

  Deeds(Store& store, Customers& customers, Standings& standings, int64_t shortestTurn);

  // The names are those of the game's reports.
  void Saw(const std::string& customer, const char* action);
  Json Confirm(const std::string& customer, const Json& events, int64_t now);
  // All that count, with the one that teaches the game.
  Matches MatchesOf(const std::string& customer) const;

 private:
  // One that the player was in and hasn't reported yet.
  struct Match {
    std::string id;
    int channel = 0;
    int64_t turns = 0;  // that it can have had
    bool isWithFriend = false;
    bool isOpen = false;  // nobody has won yet
    bool isWon = false;
  };

  Store& store;
  Customers& customers;
  Standings& standings;
  const int64_t shortestTurn;  // milliseconds

  int64_t Take(const std::string& customer, const Json& event);
  std::optional<Match> TakeMatch(const std::string& customer, const Json& events, int64_t now);
  std::vector<Match> Unreported(const std::string& customer, bool withFriend, int64_t now) const;
  bool HasReported(const std::string& customer, const char* match) const;
  bool OwesVictory(const std::string& customer);
};
