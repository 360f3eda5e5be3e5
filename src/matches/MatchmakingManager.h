#pragma once
#include <set>

#include "battle/engine/records/GameStaticData.h"
#include "engine/core/Component.h"
#include "services/MatchRooms.h"

// Knows the lobby's open rooms and which of them suit the player. Lives with the screen that searches, so
// that nothing of it hears the rooms during a battle.
class MatchmakingManager : public Component {
 public:
  // The operator's tuning; without an answer in time the present one stays.
  Routine FetchMultiplayerConfig();

  // Call it whenever a search needs the lobby; then HasRoomList tells when it is there.
  void ConnectAndJoinLobby();
  bool HasRoomList() const { return hasRoomList; }
  // The fitting room whose host is closest in strength, taken off the list; empty when there is none.
  std::string TakeBestRoom();
  void CreateRoom();

  // What the other player may know. Goes to the room.
  static void CreatePlayerData();
  // False when no match can be played with what the other player has published.
  static bool ReadOpponent(const RoomPlayer& player, PlayerData& opponent);

  // --- Whether a room's host is near enough to the player ---
  static bool MyEloIsWithinRange(int opponentElo, int myElo);
  static bool MyLevelIsWithinRange(int level);
  static bool MyDeckStrengthIsWithinRange(int deckStrength, int opponentLevel);

  void Awake() override;

 private:
  void RoomListChanged(const std::vector<RoomInfo>& changes);
  static bool Suits(const RoomInfo& room);

  OrderedMap<std::string, RoomInfo> cachedRoomList;
  bool hasRoomList = false;
};
