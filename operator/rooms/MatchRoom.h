#pragma once
#include <string>
#include <vector>

#include "engine/data/Records.h"

// What players of a room know of each other. Properties travel as they were set: in their order, whole
// numbers as whole numbers and 42.0 as a fraction.
struct RoomPlayer {
  int number = 0;           // counts from 1 in each room, and stays with the player
  std::string userId;       // the customer id, vouched for by the operator
  bool isInactive = false;  // has dropped out, and may still come back
  Json properties = Json::object();

  bool IsHost() const { return number == 1; }  // of the match: whoever made the room

  template <class V>
  void Members(V&& v) {
    v("number", number);
    v("userId", userId);
    v("isInactive", isInactive);
    v("properties", properties);
  }
};

struct RoomOptions {
  bool isVisible = true;  // in the lobby
  bool isOpen = true;     // to players who weren't inside before
  int maxPlayers = 2;
  int playerTtl = 0;     // milliseconds for which a player who drops out can come back
  int emptyRoomTtl = 0;  // milliseconds for which the room outlives its last active player
  Json properties = Json::object();
  std::vector<std::string> lobbyProperties;  // those of them that the lobby is told

  template <class V>
  void Members(V&& v) {
    v("isVisible", isVisible);
    v("isOpen", isOpen);
    v("maxPlayers", maxPlayers);
    v("playerTtl", playerTtl);
    v("emptyRoomTtl", emptyRoomTtl);
    v("properties", properties);
    v("lobbyProperties", lobbyProperties);
  }
};

// A change of the lobby's list.
struct RoomInfo {
  std::string name;
  bool removed = false;  // hidden, closed, full or gone
  int playerCount = 0;
  int maxPlayers = 0;
  Json properties = Json::object();  // the lobby's share, in the order of `lobbyProperties`

  template <class V>
  void Members(V&& v) {
    v("name", name);
    v("removed", removed);
    v("playerCount", playerCount);
    v("maxPlayers", maxPlayers);
    v("properties", properties);
  }
};

struct MatchRoom {
  std::string name;
  int master = 0;  // the number of the player who leads the room: its creator, or who took over
  RoomOptions options;
  std::vector<RoomPlayer> players;  // inactive ones too

  RoomPlayer* Find(int number) {
    const auto found = std::ranges::find(players, number, &RoomPlayer::number);
    return found == players.end() ? nullptr : &*found;
  }
  const RoomPlayer* Find(int number) const { return const_cast<MatchRoom*>(this)->Find(number); }
  RoomInfo Info() const {
    RoomInfo info{
        .name = name, .playerCount = static_cast<int>(players.size()), .maxPlayers = options.maxPlayers};
    for (const std::string& key : options.lobbyProperties)
      if (const Json* value = FindMember(options.properties, key)) info.properties[key] = *value;
    return info;
  }

  template <class V>
  void Members(V&& v) {
    v("name", name);
    v("master", master);
    v("options", options);
    v("players", players);
  }
};

// Why a room couldn't be entered.
enum class RoomFailure : int {
  NameTaken = 1,
  Closed = 2,
  Full = 3,
  AlreadyInside = 4,  // through another connection
  NotInside = 5,      // too late to come back
  NoSuchRoom = 32758,
};

// Sets top-level members and leaves the others alone; null removes one.
inline void ChangeRoomProperties(Json& properties, const Json& changes) {
  for (const auto& [name, value] : changes.items()) {
    if (value.is_null()) {
      properties.erase(name);
    } else {
      properties[name] = value;
    }
  }
}
