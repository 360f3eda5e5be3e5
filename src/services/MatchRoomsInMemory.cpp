#include "services/MatchRoomsInMemory.h"

void MatchRoomsInMemory::Open(const Identity& identity) {
  isOpening = true;
  connection = std::to_string(++shared.connections);
  shared.hall.Enter(connection, identity.userId, identity.version);
}

void MatchRoomsInMemory::Close() {
  isOpening = false;
  shared.hall.Lose(connection, shared.clock.UtcNow());
  shared.waiting.erase(connection);
  connection.clear();
}

void MatchRoomsInMemory::Send(const Json& request) {
  if (!silent) shared.hall.Handle(connection, request, shared.clock.UtcNow());
}

void MatchRoomsInMemory::Poll() {
  shared.hall.Expire(shared.clock.UtcNow());
  if (isOpening && offline) return LoseConnection(DisconnectCause::ConnectionLost);
  if (std::exchange(isOpening, false)) Opened();
  // A listener may end this connection; the rest of its events go with it.
  const std::string current = connection;
  for (const Json& event : std::exchange(shared.waiting[current], {}))
    if (connection == current) Receive(event);
}

void MatchRoomsInMemory::LoseConnection(DisconnectCause cause) {
  Close();
  Lost(cause);
}
