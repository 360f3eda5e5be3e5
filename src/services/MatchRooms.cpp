#include "services/MatchRooms.h"

std::string_view NameOf(DisconnectCause cause) {
  switch (cause) {
    case DisconnectCause::None:
      return "None";
    case DisconnectCause::ConnectionLost:
      return "ConnectionLost";
    case DisconnectCause::ServerTimeout:
      return "ServerTimeout";
    case DisconnectCause::ServerClosed:
      return "ServerClosed";
    case DisconnectCause::AuthenticationTicketExpired:
      return "AuthenticationTicketExpired";
    case DisconnectCause::DisconnectByClientLogic:
      return "DisconnectByClientLogic";
  }
  return "None";
}

void MatchRooms::Connect(Identity newIdentity) {
  if (state != State::Disconnected) return;
  identity = std::move(newIdentity);
  state = State::Connecting;
  Open(identity);
}

void MatchRooms::Disconnect() {
  if (state == State::Disconnected) return;
  Close();
  Lost(DisconnectCause::DisconnectByClientLogic);
}

bool MatchRooms::ReconnectAndRejoin() {
  if (state == State::Connecting || IsEntering() || room || lastRoom.empty()) return false;
  if (IsConnected()) {
    RejoinRoom(lastRoom);
    return true;
  }
  rejoins = true;
  Connect(identity);
  return true;
}

void MatchRooms::Opened() {
  state = State::Connected;
  if (std::exchange(rejoins, false)) return RejoinRoom(lastRoom);
  connected();
}

void MatchRooms::Lost(DisconnectCause cause) {
  state = State::Disconnected;
  if (entries > unwantedEntries && lastRoom != entering) {  // only the answer may be lost
    lastRoom = entering;
    lastProperties = nullptr;  // the room may know more than this game, if it was killed
  }
  rejoins = false;
  Forget();
  disconnected(cause);
}

void MatchRooms::Forget() {
  inLobby = false;
  room.reset();
  entries = unwantedEntries = 0;
}

void MatchRooms::JoinLobby() {
  if (!IsConnected() || (room && room->players.size() > 1)) return;
  inLobby = true;
  Send({{"do", "lobby"}});
}

void MatchRooms::Enter(const Json& request) {
  entries++;
  entering = request.at("name");
  Send(request);
}

void MatchRooms::CreateRoom(const std::string& name, const RoomOptions& options) {
  Enter({{"do", "create"}, {"name", name}, {"options", ToJson(options)}});
}

void MatchRooms::JoinRoom(const std::string& name) { Enter({{"do", "join"}, {"name", name}}); }

void MatchRooms::RejoinRoom(const std::string& name) { Enter({{"do", "rejoin"}, {"name", name}}); }

void MatchRooms::LeaveRoom() {
  rejoins = false;
  lastRoom.clear();
  if (!room && entries == unwantedEntries) return;
  Send({{"do", "leave"}});
  inLobby = false;
  room.reset();
  unwantedEntries = entries;
}

// Answers come in the order of the requests.
bool MatchRooms::IsUnwantedEntry() {
  entries = std::max(0, entries - 1);
  if (unwantedEntries == 0) return false;
  unwantedEntries--;
  return true;
}

void MatchRooms::ChangeRoom(const Json& options) {
  if (room) Send({{"do", "options"}, {"options", options}});
}

bool MatchRooms::SetProperties(const Json& changes) {
  if (!room) return false;
  ChangeRoomProperties(room->Find(localNumber)->properties, changes);
  ChangeRoomProperties(lastProperties, changes);
  Send({{"do", "properties"}, {"properties", changes}});
  return true;
}

void MatchRooms::ClearProperties() {
  if (!room) return;
  Json changes = Json::object();
  for (const auto& [name, value] : LocalPlayer()->properties.items()) changes[name] = nullptr;
  SetProperties(changes);
}

void MatchRooms::Joined(const Json& event) {
  room = FromJson<MatchRoom>(event.at("room"));
  localNumber = event.at("number");
  inLobby = false;
  const bool isBack = std::exchange(lastRoom, room->name) == room->name;
  if (!isBack || lastProperties.is_null()) lastProperties = LocalPlayer()->properties;
  SendUnseenProperties(LocalPlayer()->properties);
  joinedRoom();
}

void MatchRooms::SendUnseenProperties(const Json& seen) {
  Json unseen = Json::object();
  for (const auto& [name, value] : lastProperties.items())
    if (!seen.contains(name) || seen[name] != value) unseen[name] = value;
  for (const auto& [name, value] : seen.items())
    if (!lastProperties.contains(name)) unseen[name] = nullptr;
  if (!unseen.empty()) SetProperties(unseen);
}

void MatchRooms::Receive(const Json& event) {
  const std::string kind = event.at("event");
  if (kind == "rooms" && inLobby) return roomListChanged(FromJson<std::vector<RoomInfo>>(event.at("rooms")));
  if ((kind == "failed" || kind == "joined") && IsUnwantedEntry()) return;
  if (kind == "failed") return joinRoomFailed(event.at("code"), event.at("message"));
  if (kind == "joined") return Joined(event);
  if (kind == "refused")
    return LogWarning("The match rooms refused: {}", event.at("message").get<std::string>());
  if (!room) return;  // left meanwhile
  if (kind == "entered") {
    const auto player = FromJson<RoomPlayer>(event.at("player"));
    std::erase_if(room->players, [&](const RoomPlayer& other) { return other.number == player.number; });
    room->players.push_back(player);
    inLobby = false;
    playerEntered(player);
  }
  if (kind == "left") {
    RoomPlayer player = *room->Find(event.at("number"));
    player.isInactive = event.at("isInactive");
    room->master = event.at("master");
    if (player.isInactive) {
      *room->Find(player.number) = player;
    } else {
      std::erase_if(room->players, [&](const RoomPlayer& other) { return other.number == player.number; });
    }
    playerLeft(player);
  }
  if (kind == "properties") {
    RoomPlayer& player = *room->Find(event.at("number"));
    ChangeRoomProperties(player.properties, event.at("properties"));
    playerPropertiesChanged(RoomPlayer(player), event.at("properties"));
  }
}
