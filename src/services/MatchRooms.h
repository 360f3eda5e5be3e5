#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "operator/rooms/MatchRoom.h"

enum class DisconnectCause : int {
  None = 0,
  ConnectionLost = 1,
  ServerTimeout = 2,  // no sign of life for too long
  ServerClosed = 3,
  AuthenticationTicketExpired = 13,
  DisconnectByClientLogic = 17,
};
std::string_view NameOf(DisconnectCause cause);

// Rooms in which two players meet, and the lobby that lists them. Every player has a table of properties that
// the other one follows:
//
//   rooms.Connect({.userId = "100001", .version = "1"});  // then `connected`
//   rooms.JoinLobby();                                    // then `roomListChanged`, now and with changes
//   rooms.CreateRoom("", {.playerTtl = 10000});           // then `joinedRoom` or `joinRoomFailed`
//   rooms.SetProperties({{"nickname", "Ada"}});           // the other one's `playerPropertiesChanged`
//
// Events come on the main thread, from Poll. Whoever drops out keeps the place for `playerTtl` and takes it
// again with ReconnectAndRejoin; LeaveRoom gives it up at once.
class MatchRooms {
 public:
  struct Identity {
    std::string userId;   // the customer id
    std::string version;  // only players of one version meet
  };

  virtual ~MatchRooms() = default;

  // --- Connection ---
  void Connect(Identity identity);
  void Disconnect();  // as when the connection is lost, with the cause DisconnectByClientLogic
  // Connects again and goes back into the room; false when there has been none. Then `joinedRoom`,
  // `joinRoomFailed` or `disconnected`.
  bool ReconnectAndRejoin();
  bool IsConnected() const { return state == State::Connected; }
  const Identity& Me() const { return identity; }

  // --- Rooms ---
  void JoinLobby();
  bool InLobby() const { return inLobby; }
  void CreateRoom(const std::string& name,
                  const RoomOptions& options);  // an empty name: the service's choice
  void JoinRoom(const std::string& name);
  void RejoinRoom(const std::string& name);  // also after the game was started again
  void LeaveRoom();                          // also one that is only being entered
  // Null outside of rooms, also while the connection is lost.
  const MatchRoom* Room() const { return room ? &*room : nullptr; }
  const RoomPlayer* LocalPlayer() const { return room ? room->Find(localNumber) : nullptr; }
  bool IsMaster() const { return room && room->master == localNumber; }
  // Members of RoomOptions, such as {{"isOpen", false}}. Times can't be shortened while two are inside.
  void ChangeRoom(const Json& options);

  // --- The player's properties in the room ---
  // Sets the members that it names; null removes one. False outside of rooms. What a lost connection swallows
  // is sent again after the return.
  bool SetProperties(const Json& changes);
  void ClearProperties();
  // Whether all that this player has said is known to have arrived. On a line that is only silent it hasn't.
  virtual bool IsHeard() const = 0;

  Event<> connected;
  Event<const std::vector<RoomInfo>&> roomListChanged;
  Event<> joinedRoom;
  Event<int, const std::string&> joinRoomFailed;  // a RoomFailure and the reason; for created rooms too
  Event<const RoomPlayer&> playerEntered;         // also one who comes back
  Event<const RoomPlayer&> playerLeft;  // inactive: may come back. Told again when the place is lost
  Event<const RoomPlayer&, const Json&> playerPropertiesChanged;  // the other player's; what has changed
  Event<DisconnectCause> disconnected;

  virtual void Poll() = 0;  // once a frame

 protected:
  // The road to the rooms. After Open comes Opened or Lost; neither comes after Close.
  virtual void Open(const Identity& identity) = 0;
  virtual void Send(const Json& request) = 0;  // what MatchRoomHall takes
  virtual void Close() = 0;
  bool IsEntering() const { return entries > 0; }  // a room, without an answer yet
  void Opened();
  void Receive(const Json& event);  // what MatchRoomHall delivers
  void Lost(DisconnectCause cause);

 private:
  enum class State { Disconnected, Connecting, Connected };

  void Enter(const Json& request);
  bool IsUnwantedEntry();
  void Joined(const Json& event);
  void SendUnseenProperties(const Json& seen);
  void Forget();

  Identity identity;
  State state = State::Disconnected;
  bool inLobby = false;
  std::optional<MatchRoom> room;
  int localNumber = 0;
  std::string lastRoom;  // to go back to
  bool rejoins = false;
  Json lastProperties = Json::object();  // in that room
  std::string entering;                  // the room asked for last
  int entries = 0;                       // asked for, without an answer yet
  int unwantedEntries = 0;               // the first of them, left before they were answered
};
