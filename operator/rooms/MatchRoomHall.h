#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>

#include "operator/Shares.h"
#include "operator/rooms/MatchRecord.h"
#include "operator/rooms/MatchRoom.h"

// All match rooms and the lobby that lists them. Knows no network: whoever owns it hands over what players
// ask and delivers what they are told, in order. Not locked.
//
//   {"do": "lobby"}                                              {"event": "rooms", "rooms": [RoomInfo]}
//   {"do": "create", "name": "", "options": RoomOptions}         {"event": "joined", "number", "room"}
//   {"do": "join", "name"}  {"do": "rejoin", "name"}             {"event": "failed", "code", "message"}
//   {"do": "options", "options": {"playerTtl": 10000}}
//   {"do": "properties", "properties": {"ready": true}}          {"event": "properties", "number", ...}
//   {"do": "leave"}                                              {"event": "entered", "player"}
//                                                                {"event": "left", "number", "isInactive",
//                                                                "master"}
//   what can't be read                                           {"event": "refused", "message"}
class MatchRoomHall {
 public:
  using Deliver = std::function<void(const std::string& connection, Json event)>;
  explicit MatchRoomHall(Deliver deliver) : deliver(std::move(deliver)) {}

  // `userId` must be proven. Only players of one version meet, and nobody those whom they avoid. With a
  // nickname, the visitor can't go by another one.
  void Enter(const std::string& connection, const std::string& userId, const std::string& version,
             std::set<std::string> avoided = {}, std::optional<std::string> nickname = {});
  // Two players don't want to meet any more, or do so again; a battle that they are in goes on.
  void Avoid(const std::string& one, const std::string& other, bool avoid);
  void Rename(const std::string& userId, const std::string& nickname);  // from the next room on
  void Handle(const std::string& connection, const Json& request, int64_t now);
  // The connection has ended; its player may come back over another one.
  void Lose(const std::string& connection, int64_t now);
  // Several times a second: removes what has outlived its time.
  void Expire(int64_t now);

  // One of the two in a room has reported the start of their match.
  void Report(const std::string& room, const std::string& userId, int64_t now);
  // The match of the two in a room begins; false when one of them has gone meanwhile.
  bool Begin(const std::string& room, MatchRecord::Terms terms, int64_t now);
  // What happened between the two in a room, for an hour after its end; null when there is no such match.
  const MatchRecord* Record(const std::string& room) const;
  void ForgetRecord(const std::string& room) { records.erase(room); }
  // The operator itself stood still for so long, and heard nobody.
  void Forgive(int64_t silence, int64_t now);

 private:
  struct Place {
    std::string connection;  // empty while the player is inactive
    int64_t lostAt = 0;
  };
  struct OpenRoom {
    MatchRoom room;
    std::string version;
    std::map<int, Place> places;  // by player number
    int lastNumber = 0;
    int64_t emptySince = 0;
    bool isListed = false;
  };
  struct Visitor {
    std::string userId;
    std::string version;
    std::set<std::string> avoided;
    std::optional<std::string> nickname;
    std::string room;  // its name
    int number = 0;
    bool inLobby = false;
  };
  struct VainMeetings {
    int count = 0;
    int64_t last = 0;
  };
  static void CorrectIdentity(Json& properties, const Visitor& visitor);
  bool Avoids(const Visitor& visitor, const OpenRoom& open) const;
  bool HasCompany(const Visitor& visitor) const;
  bool KeepsOtherWaiting(const std::string& room, const std::string& userId, int64_t now) const;
  bool AreKeptApart(const std::string& one, const std::string& other) const;
  using Rooms = std::map<std::string, OpenRoom>;  // by name
  using Request = void (MatchRoomHall::*)(const std::string&, Visitor&, const Json&, int64_t);

  void JoinLobby(const std::string& connection, Visitor& visitor, const Json& request, int64_t now);
  void Create(const std::string& connection, Visitor& visitor, const Json& request, int64_t now);
  void Join(const std::string& connection, Visitor& visitor, const Json& request, int64_t now);
  void Rejoin(const std::string& connection, Visitor& visitor, const Json& request, int64_t now);
  void ChangeOptions(const std::string& connection, Visitor& visitor, const Json& request, int64_t now);
  void ChangeProperties(const std::string& connection, Visitor& visitor, const Json& request, int64_t now);
  void Leave(const std::string& connection, Visitor& visitor, const Json& request, int64_t now);

  Rooms::iterator Expire(Rooms::iterator room, int64_t now);  // returns the next one
  Rooms::iterator Find(const std::string& name, const Visitor& visitor);
  void TakePlace(const std::string& connection, Visitor& visitor, const std::string& name, RoomPlayer& player,
                 int64_t now);
  void LeaveOlder(const std::string& connection, const Visitor& visitor, int64_t now);
  void GiveUpPlace(const std::string& userId, int64_t now);
  void Expel(const std::string& connection, Visitor& visitor, int64_t now);
  MatchRoom SeenByReturned(MatchRoom room) const;
  void LosePlace(const std::string& name, int number, int64_t now);
  void RemovePlayer(OpenRoom& open, int number, int64_t now);
  void BeginRecord(const MatchRoom& room, int64_t now);
  void EndMeeting(const MatchRoom& room, int64_t now);
  MatchRecord::Side* RecordOf(const MatchRoom& room, const std::string& userId);
  bool MaySayAfterMatch(const Visitor& visitor, const Json& properties, int64_t now);
  void TellLeft(OpenRoom& open, int number, bool isInactive);
  void Tell(const OpenRoom& open, const Json& event, int except);
  void TellProperties(const OpenRoom& open, RoomPlayer& player, const Json& changes);
  void UpdateListing(OpenRoom& open, int64_t now, bool isGone = false);
  void Fail(const std::string& connection, RoomFailure failure);

  const Deliver deliver;
  std::map<std::string, Visitor> visitors;        // by connection
  std::map<std::string, std::string> latest;      // the connection over which each player last entered a room
  std::map<std::string, std::string> lostPlaces;  // the last room in which each player's line has ended
  Rooms rooms;
  std::map<std::string, MatchRecord> records;                                // by room
  std::map<std::pair<std::string, std::string>, VainMeetings> vainMeetings;  // by both players, in order
  std::map<std::string, int64_t> silent;  // who kept somebody waiting just now, and when
  Shares shares;                          // of the lobby's attention
};
