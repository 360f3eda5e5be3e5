#pragma once
#include "engine/core/Clock.h"
#include "operator/rooms/MatchRoomHall.h"
#include "services/MatchRooms.h"

// The rooms of one process, for games that share them:
//
//   RoomsInMemory shared(clock);
//   MatchRoomsInMemory ada(shared), bob(shared);
struct RoomsInMemory {
  const Clock& clock;
  std::map<std::string, std::vector<Json>> waiting;  // events, by connection
  MatchRoomHall hall{
      [this](const std::string& connection, Json event) { waiting[connection].push_back(std::move(event)); }};
  int connections = 0;

  explicit RoomsInMemory(const Clock& clock) : clock(clock) {}
};

class MatchRoomsInMemory : public MatchRooms {
 public:
  explicit MatchRoomsInMemory(RoomsInMemory& shared) : shared(shared) {}
  ~MatchRoomsInMemory() override { Close(); }
  void Poll() override;
  bool IsHeard() const override { return !silent; }

  bool offline = false;                        // no connection can be made
  bool silent = false;                         // nothing that is said arrives, and nobody has noticed yet
  void LoseConnection(DisconnectCause cause);  // with all that is still on its way to this game

 protected:
  void Open(const Identity& identity) override;
  void Send(const Json& request) override;
  void Close() override;

 private:
  RoomsInMemory& shared;
  std::string connection;
  bool isOpening = false;
};
