#pragma once
#include <string>

#include "engine/core/Routine.h"

class MatchRooms;
struct LeagueRules;

// The private room of two in which a friend battle begins: made by the challenger under the challenge's id,
// joined by the friend who accepts. From there both go to choose a deck.
class FriendRoom {
 public:
  static MatchRooms& Rooms();
  // Connects first if need be. `problem` is empty once the player is inside.
  static Routine Create(std::string name, std::string& problem);
  static Routine Join(std::string name, std::string& problem);
  static void GoToDecks(const LeagueRules& rules);  // once both are inside
  static void Leave();                              // there will be no battle

 private:
  static Routine Enter(std::string name, bool create, std::string& problem);
};
