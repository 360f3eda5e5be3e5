#include "operator/rooms/MatchRoomHall.h"

#include "operator/Limits.h"
#include "operator/Tokens.h"

namespace {

constexpr size_t largestProperties = 64 * 1024;
constexpr int deepestRequest = 20;        // others are told of it within a text that may have 500 levels
constexpr size_t largestRoom = 2 * 1024;  // as everybody in the lobby is told of it
constexpr size_t longestName = 100;
constexpr int longestTtl = 60'000;
constexpr int64_t recordsKept = 3'600'000, recordsKeptWhenFull = 60'000;
constexpr size_t mostBytesKept = 500'000'000;
constexpr int64_t shortMeeting = 5000;
const std::string everybody;  // in place of the other player

// Empty between friends, who need no lobby.
std::string GameTypeOf(const MatchRoom& room) { return ValueOr(room.options.properties, "gameType", ""); }

std::pair<std::string, std::string> InOrder(const std::string& one, const std::string& other) {
  return std::minmax(one, other);
}

// How far a player is on the way to the match: there, with a deck, and having reported the start.
int Readiness(const MatchRecord::Side& side) {
  return side.IsCutOff() ? 0 : 1 + side.HasDeck() + side.hasReported;
}

// Until it begins, a match waits for whoever is behind. Only the host can start it. Once both have reported
// the start, it waits for nobody.
bool KeepsWaiting(const MatchRecord& match, const std::string& customer, int64_t now) {
  const int host = Readiness(match.host), guest = Readiness(match.guest);
  const MatchRecord::Side& awaited = guest < host ? match.guest : match.host;
  const bool isNobody = host == guest && (host == 0 || awaited.hasReported);
  if (match.begun || match.gameType.empty() || awaited.customer != customer || isNobody) return false;
  if (awaited.IsCutOff()) return now - awaited.lost >= limits::absence;
  const bool isChoosing = match.gameType == "LEAGUE" && !awaited.HasDeck();
  return now - match.moved > (isChoosing ? limits::silenceInLeague : limits::silence);
}

bool IsDeeperThan(int levels, const Json& json) {
  return json.is_structured() && (levels == 0 || std::ranges::any_of(json, [=](const Json& inner) {
                                    return IsDeeperThan(levels - 1, inner);
                                  }));
}

std::string_view TextOf(RoomFailure failure) {
  switch (failure) {
    case RoomFailure::NameTaken:
      return "There is a room of this name already";
    case RoomFailure::Closed:
      return "The room is closed";
    case RoomFailure::Full:
      return "The room is full";
    case RoomFailure::AlreadyInside:
      return "The player is in this room already";
    case RoomFailure::NotInside:
      return "The player has no place in this room any more";
    case RoomFailure::NoSuchRoom:
      return "The room doesn't exist";
  }
  return "";
}

}  // namespace

void MatchRoomHall::Enter(const std::string& connection, const std::string& userId,
                          const std::string& version, std::set<std::string> avoided,
                          std::optional<std::string> nickname) {
  visitors[connection] = {
      .userId = userId, .version = version, .avoided = std::move(avoided), .nickname = std::move(nickname)};
}

void MatchRoomHall::CorrectIdentity(Json& properties, const Visitor& visitor) {
  if (visitor.nickname && FindMember(properties, "nickname")) properties["nickname"] = *visitor.nickname;
  if (FindMember(properties, "custId")) properties["custId"] = visitor.userId;
}

void MatchRoomHall::Avoid(const std::string& one, const std::string& other, bool avoid) {
  for (auto& [connection, visitor] : visitors) {
    if (visitor.userId != one && visitor.userId != other) continue;
    const std::string& opponent = visitor.userId == one ? other : one;
    avoid ? void(visitor.avoided.insert(opponent)) : void(visitor.avoided.erase(opponent));
  }
}

void MatchRoomHall::Rename(const std::string& userId, const std::string& nickname) {
  for (auto& [connection, visitor] : visitors)
    if (visitor.userId == userId) visitor.nickname = nickname;
}

bool MatchRoomHall::Avoids(const Visitor& visitor, const OpenRoom& open) const {
  return std::ranges::any_of(open.room.players, [&](const RoomPlayer& player) {
    return visitor.avoided.contains(player.userId) ||
           (!GameTypeOf(open.room).empty() && AreKeptApart(visitor.userId, player.userId));
  });
}

bool MatchRoomHall::HasCompany(const Visitor& visitor) const {
  return !visitor.room.empty() && rooms.at(visitor.room).room.players.size() > 1;
}

bool MatchRoomHall::KeepsOtherWaiting(const std::string& room, const std::string& userId, int64_t now) const {
  const auto open = rooms.find(room);
  const MatchRecord* match = Record(room);
  return match && open != rooms.end() && open->second.room.players.size() > 1 &&
         KeepsWaiting(*match, userId, now);
}

bool MatchRoomHall::AreKeptApart(const std::string& one, const std::string& other) const {
  if (silent.contains(one) || silent.contains(other)) return true;
  return std::ranges::any_of(
      std::array{InOrder(one, other), InOrder(one, everybody), InOrder(other, everybody)},
      [&](const auto& pair) {
        const auto vain = vainMeetings.find(pair);
        return vain != vainMeetings.end() && vain->second.count >= limits::vainMeetings;
      });
}

void MatchRoomHall::Handle(const std::string& connection, const Json& request, int64_t now) {
  static const std::map<std::string, Request> requests = {
      {"lobby", &MatchRoomHall::JoinLobby},
      {"create", &MatchRoomHall::Create},
      {"join", &MatchRoomHall::Join},
      {"rejoin", &MatchRoomHall::Rejoin},
      {"options", &MatchRoomHall::ChangeOptions},
      {"properties", &MatchRoomHall::ChangeProperties},
      {"leave", &MatchRoomHall::Leave},
  };
  const auto visitor = visitors.find(connection);
  const auto handler = requests.find(ValueOr(request, "do", ""));
  if (visitor == visitors.end() || handler == requests.end()) return;
  if (IsDeeperThan(deepestRequest, request)) return;
  try {
    (this->*handler->second)(connection, visitor->second, request, now);
  } catch (const std::exception& error) {
    deliver(connection, {{"event", "refused"}, {"message", error.what()}});
  }
}

void MatchRoomHall::Lose(const std::string& connection, int64_t now) {
  const auto found = visitors.find(connection);
  if (found == visitors.end()) return;
  const Visitor visitor = found->second;
  visitors.erase(found);
  if (const auto last = latest.find(visitor.userId); last != latest.end() && last->second == connection)
    latest.erase(last);
  if (!visitor.room.empty()) LosePlace(visitor.room, visitor.number, now);
}

void MatchRoomHall::Expire(int64_t now) {
  for (auto& [connection, visitor] : visitors)
    if (KeepsOtherWaiting(visitor.room, visitor.userId, now)) Expel(connection, visitor, now);
  for (auto room = rooms.begin(); room != rooms.end();) room = Expire(room, now);
  // Only now, or whoever comes and goes all the time would be heard of by the whole lobby each time.
  for (auto& [name, open] : rooms) UpdateListing(open, now);
  size_t bytes = 0;
  for (const auto& [room, record] : records) bytes += record.host.told + record.guest.told;
  const int64_t kept = bytes > mostBytesKept ? recordsKeptWhenFull : recordsKept;
  std::erase_if(records, [&](const auto& entry) {
    const auto& [room, record] = entry;
    return !rooms.contains(room) && now - std::max(record.host.heard, record.guest.heard) > kept;
  });
  std::erase_if(vainMeetings, [&](const auto& entry) { return now - entry.second.last > limits::keptApart; });
  std::erase_if(lostPlaces, [&](const auto& place) { return !rooms.contains(place.second); });
  std::erase_if(silent, [&](const auto& entry) { return now - entry.second > limits::pauseAfterSilence; });
}

MatchRoomHall::Rooms::iterator MatchRoomHall::Expire(Rooms::iterator room, int64_t now) {
  OpenRoom& open = room->second;
  const RoomOptions& options = open.room.options;
  const bool isEmpty = std::ranges::all_of(open.room.players, &RoomPlayer::isInactive);
  const int ttl = open.lastNumber > 1 ? options.emptyRoomTtl : 0;  // where nobody came, nobody comes back
  if (open.room.players.empty() || (isEmpty && now - open.emptySince >= ttl)) {
    UpdateListing(open, now, true);
    return rooms.erase(room);
  }
  for (auto next = open.places.begin(); next != open.places.end();) {
    const auto& [number, place] = *next++;
    if (place.connection.empty() && (now - place.lostAt >= options.playerTtl ||
                                     KeepsOtherWaiting(room->first, open.room.Find(number)->userId, now)))
      RemovePlayer(open, number, now);
  }
  return std::next(room);
}

// --- The lobby ---

// Also for those who wait in a room of their own: of two who do, one can go to the other.
void MatchRoomHall::JoinLobby(const std::string& connection, Visitor& visitor, const Json&, int64_t) {
  if (HasCompany(visitor)) return;
  visitor.inLobby = true;
  Json list = Json::array();
  for (const auto& [key, open] : rooms)
    if (open.isListed && open.version == visitor.version && !Avoids(visitor, open))
      list.push_back(ToJson(open.room.Info()));
  deliver(connection, {{"event", "rooms"}, {"rooms", std::move(list)}});
}

void MatchRoomHall::UpdateListing(OpenRoom& open, int64_t now, bool isGone) {
  const RoomOptions& options = open.room.options;
  const bool isFull = static_cast<int>(open.room.players.size()) >= options.maxPlayers;
  const bool isEmpty = std::ranges::all_of(open.room.players, &RoomPlayer::isInactive);
  const bool isListed = options.isVisible && options.isOpen && !isFull && !isEmpty && !isGone;
  if (open.isListed == isListed) return;
  if (isListed) {
    const std::string& host = open.room.players.front().userId;
    if (shares.IsUsedUp(limits::roomsListed, host, now)) return;  // later
    shares.Take(limits::roomsListed, host, now);
  }
  open.isListed = isListed;
  RoomInfo info = open.room.Info();
  info.removed = !isListed;
  const Json event = {{"event", "rooms"}, {"rooms", Json::array({ToJson(info)})}};
  for (const auto& [connection, visitor] : visitors)
    if (visitor.inLobby && visitor.version == open.version && !Avoids(visitor, open))
      deliver(connection, event);
}

// --- Coming and going ---

void MatchRoomHall::Fail(const std::string& connection, RoomFailure failure) {
  deliver(connection, {{"event", "failed"}, {"code", failure}, {"message", TextOf(failure)}});
}

void MatchRoomHall::Create(const std::string& connection, Visitor& visitor, const Json& request,
                           int64_t now) {
  RoomOptions options;
  Populate(options, request.value("options", Json::object()));
  CorrectIdentity(options.properties, visitor);
  options.maxPlayers = std::clamp(options.maxPlayers, 1, 2);
  options.playerTtl = std::clamp(options.playerTtl, 0, longestTtl);
  options.emptyRoomTtl = std::clamp(options.emptyRoomTtl, 0, longestTtl);
  std::string name = ValueOr(request, "name", "");
  if (name.size() > longestName || JsonText(request).size() > largestRoom)
    throw DataError("a room's name or properties are too long");
  if (name.empty()) name = RandomText(16);
  if (!visitor.room.empty()) return Fail(connection, RoomFailure::AlreadyInside);
  LeaveOlder(connection, visitor, now);
  GiveUpPlace(visitor.userId, now);
  const MatchRecord* before = Record(name);
  if (rooms.contains(name) || (before && before->begun)) return Fail(connection, RoomFailure::NameTaken);
  records.erase(name);  // of two who have met in vain
  OpenRoom& open = rooms[name];
  open.version = visitor.version;
  open.room.name = name;
  open.room.options = std::move(options);
  open.room.master = open.lastNumber = 1;
  open.room.players.push_back({.number = 1, .userId = visitor.userId});
  TakePlace(connection, visitor, name, open.room.players.back(), now);
}

MatchRoomHall::Rooms::iterator MatchRoomHall::Find(const std::string& name, const Visitor& visitor) {
  const auto found = rooms.find(name);
  return found != rooms.end() && found->second.version == visitor.version ? found : rooms.end();
}

void MatchRoomHall::Join(const std::string& connection, Visitor& visitor, const Json& request, int64_t now) {
  const auto found = Find(ValueOr(request, "name", ""), visitor);
  if (found == rooms.end()) return Fail(connection, RoomFailure::NoSuchRoom);
  OpenRoom& open = found->second;
  if (Avoids(visitor, open)) return Fail(connection, RoomFailure::NoSuchRoom);
  std::vector<RoomPlayer>& players = open.room.players;
  const bool isInside = std::ranges::find(players, visitor.userId, &RoomPlayer::userId) != players.end();
  if (isInside) return Rejoin(connection, visitor, request, now);  // the first answer was lost with the line
  if (HasCompany(visitor)) return Fail(connection, RoomFailure::AlreadyInside);
  if (!open.room.options.isOpen) return Fail(connection, RoomFailure::Closed);
  if (static_cast<int>(players.size()) >= open.room.options.maxPlayers)
    return Fail(connection, RoomFailure::Full);
  Leave(connection, visitor, request, now);
  LeaveOlder(connection, visitor, now);
  GiveUpPlace(visitor.userId, now);
  for (const auto& [number, place] : open.places)
    if (!place.connection.empty()) visitors.at(place.connection).inLobby = false;
  players.push_back({.number = ++open.lastNumber, .userId = visitor.userId});
  TakePlace(connection, visitor, found->first, players.back(), now);
  BeginRecord(open.room, now);
}

// Also takes the place over from an older connection whose end nobody has noticed yet.
void MatchRoomHall::Rejoin(const std::string& connection, Visitor& visitor, const Json& request,
                           int64_t now) {
  const auto found = Find(ValueOr(request, "name", ""), visitor);
  if (found == rooms.end()) return Fail(connection, RoomFailure::NoSuchRoom);
  std::vector<RoomPlayer>& players = found->second.room.players;
  const auto player = std::ranges::find(players, visitor.userId, &RoomPlayer::userId);
  if (player == players.end()) return Fail(connection, RoomFailure::NotInside);
  if (!visitor.room.empty()) return Fail(connection, RoomFailure::AlreadyInside);
  MatchRecord::Side* side = RecordOf(found->second.room, visitor.userId);
  const bool isHeard = side ? !side->IsTooLoud(now) : MaySayAfterMatch(visitor, player->properties, now);
  if (!isHeard) return Fail(connection, RoomFailure::NotInside);
  const std::string older = found->second.places[player->number].connection;
  if (const auto other = visitors.find(older); other != visitors.end()) other->second.room.clear();
  LeaveOlder(connection, visitor, now);
  TakePlace(connection, visitor, found->first, *player, now);
  if (side) side->Return(now);
}

void MatchRoomHall::TakePlace(const std::string& connection, Visitor& visitor, const std::string& name,
                              RoomPlayer& player, int64_t now) {
  OpenRoom& open = rooms.at(name);
  player.isInactive = false;
  visitor.room = name;
  visitor.number = player.number;
  visitor.inLobby = false;
  open.places[player.number] = {.connection = connection};
  deliver(connection,
          {{"event", "joined"}, {"number", player.number}, {"room", ToJson(SeenByReturned(open.room))}});
  const Json event = {{"event", "entered"}, {"player", ToJson(player)}};
  if (MatchRecord::Side* side = RecordOf(open.room, player.userId)) side->Tell(JsonText(event).size(), now);
  Tell(open, event, player.number);
}

// Everybody waits in one room, over however many lines. A match that has begun goes on.
void MatchRoomHall::LeaveOlder(const std::string& connection, const Visitor& visitor, int64_t now) {
  const auto older = visitors.find(std::exchange(latest[visitor.userId], connection));
  if (older == visitors.end() || older->first == connection) return;
  const MatchRecord* match = Record(older->second.room);
  if (!match || !match->begun) Leave(older->first, older->second, {}, now);
}

// Nobody waits for a player who has lost their line, and looks for others since.
void MatchRoomHall::GiveUpPlace(const std::string& userId, int64_t now) {
  const auto place = lostPlaces.extract(userId);
  const auto room = place ? rooms.find(place.mapped()) : rooms.end();
  if (room == rooms.end()) return;
  const MatchRecord* match = Record(room->first);
  const auto player = std::ranges::find(room->second.room.players, userId, &RoomPlayer::userId);
  if ((match && match->begun) || player == room->second.room.players.end() || !player->isInactive) return;
  RemovePlayer(room->second, player->number, now);
  Expire(room, now);
}

// Whoever comes back into a match is told all that both did in it, not only what they said last.
MatchRoom MatchRoomHall::SeenByReturned(MatchRoom room) const {
  const MatchRecord* match = Record(room.name);
  if (!match || !match->begun) return room;
  for (RoomPlayer& player : room.players)
    for (const MatchRecord::Side* side : {&match->host, &match->guest})
      if (player.userId == side->customer) player.properties.update(MatchRecord::Say(side->said));
  return room;
}

void MatchRoomHall::Leave(const std::string&, Visitor& visitor, const Json&, int64_t now) {
  if (visitor.room.empty()) return;
  const auto room = rooms.find(std::exchange(visitor.room, {}));
  room->second.emptySince = now;
  if (MatchRecord::Side* side = RecordOf(room->second.room, visitor.userId)) side->Leave(now);
  RemovePlayer(room->second, visitor.number, now);
  Expire(room, now);
}

// To each of the two it is the other one who has left.
void MatchRoomHall::Expel(const std::string& connection, Visitor& visitor, int64_t now) {
  for (const RoomPlayer& player : rooms.at(visitor.room).room.players)
    if (player.number != visitor.number)
      deliver(
          connection,
          {{"event", "left"}, {"number", player.number}, {"isInactive", false}, {"master", visitor.number}});
  Leave(connection, visitor, {}, now);
}

void MatchRoomHall::LosePlace(const std::string& name, int number, int64_t now) {
  const auto room = rooms.find(name);
  OpenRoom& open = room->second;
  open.places[number] = {.lostAt = now};
  open.emptySince = now;
  RoomPlayer& player = *open.room.Find(number);
  player.isInactive = true;
  lostPlaces[player.userId] = name;
  if (MatchRecord::Side* side = RecordOf(open.room, player.userId)) side->lost = now;
  if (open.room.options.playerTtl > 0) TellLeft(open, number, true);
  Expire(room, now);
}

void MatchRoomHall::RemovePlayer(OpenRoom& open, int number, int64_t now) {
  EndMeeting(open.room, now);
  open.places.erase(number);
  std::erase_if(open.room.players, [&](const RoomPlayer& player) { return player.number == number; });
  // Nobody else could host its match.
  open.room.options.isOpen &= std::ranges::any_of(open.room.players, &RoomPlayer::IsHost);
  TellLeft(open, number, false);
}

void MatchRoomHall::TellLeft(OpenRoom& open, int number, bool isInactive) {
  const auto active = std::ranges::find(open.room.players, false, &RoomPlayer::isInactive);
  if (open.room.master == number && active != open.room.players.end()) open.room.master = active->number;
  Tell(open,
       {{"event", "left"}, {"number", number}, {"isInactive", isInactive}, {"master", open.room.master}},
       number);
}

void MatchRoomHall::Tell(const OpenRoom& open, const Json& event, int except) {
  for (const auto& [number, place] : open.places)
    if (number != except && !place.connection.empty()) deliver(place.connection, event);
}

void MatchRoomHall::TellProperties(const OpenRoom& open, RoomPlayer& player, const Json& changes) {
  ChangeRoomProperties(player.properties, changes);
  Tell(open, {{"event", "properties"}, {"number", player.number}, {"properties", changes}}, player.number);
}

// --- Inside a room ---

// A closed room stays closed: each opening is told to the whole lobby. While two are inside, nobody can
// shorten the time that the other one has to come back.
void MatchRoomHall::ChangeOptions(const std::string&, Visitor& visitor, const Json& request, int64_t) {
  if (visitor.room.empty()) return;
  OpenRoom& open = rooms.at(visitor.room);
  RoomOptions& options = open.room.options;
  const Json changes = request.value("options", Json::object());
  const bool isShared = open.room.players.size() > 1;
  const auto ttl = [&](const char* name, int present) {
    return std::clamp(ValueOr(changes, name, present), isShared ? present : 0, longestTtl);
  };
  options.isVisible &= ValueOr(changes, "isVisible", true);
  options.isOpen &= ValueOr(changes, "isOpen", true);
  options.playerTtl = ttl("playerTtl", options.playerTtl);
  options.emptyRoomTtl = ttl("emptyRoomTtl", options.emptyRoomTtl);
}

void MatchRoomHall::ChangeProperties(const std::string&, Visitor& visitor, const Json& request, int64_t now) {
  if (visitor.room.empty()) return;
  OpenRoom& open = rooms.at(visitor.room);
  Json changes = request.value("properties", Json::object());
  if (!changes.is_object()) throw DataError("properties are to be an object");
  RoomPlayer& player = *open.room.Find(visitor.number);
  if (JsonText(player.properties).size() + JsonText(changes).size() > largestProperties) return;
  CorrectIdentity(changes, visitor);
  const MatchRecord* match = Record(visitor.room);
  if (!match || !match->begun)
    for (const char* move : {"gameState", "turnData", "roundData", "roundOrder"}) changes.erase(move);
  if (MatchRecord::Side* side = RecordOf(open.room, visitor.userId)) {
    changes = records.at(visitor.room).Publish(*side, changes, now);
  } else if (HasCompany(visitor)) {
    changes = MatchRecord::Taunts(changes);  // the match is over
    if (!MaySayAfterMatch(visitor, changes, now)) return;
  }
  if (!changes.empty()) TellProperties(open, player, changes);
}

// --- For the operator ---

void MatchRoomHall::BeginRecord(const MatchRoom& room, int64_t now) {
  if (room.players.size() != 2) return;
  const auto side = [now](const RoomPlayer& player) -> MatchRecord::Side {
    return {.customer = player.userId,
            .properties = player.properties,
            .heard = now,
            .lost = player.isInactive ? now : 0};
  };
  records[room.name] = {.gameType = GameTypeOf(room),
                        .host = side(room.players.front()),
                        .guest = side(room.players.back()),
                        .met = now,
                        .moved = now};
}

// Who comes without a deck of their own, stays silent or goes again can spoil the search of others. It need
// not be told whose fault it was: the two don't meet again for a while, unless it was a moment's mischance.
// Whoever kept one waiting lets others meet first, and whoever does so again meets nobody.
void MatchRoomHall::EndMeeting(const MatchRoom& room, int64_t now) {
  const auto found = records.find(room.name);
  if (found == records.end() || room.players.size() != 2) return;
  const MatchRecord& record = found->second;
  if (record.begun || record.gameType.empty()) return;
  const bool isShort = now - record.met <= shortMeeting;
  const auto count = [&](const std::string& one, const std::string& other, int meetings) {
    VainMeetings& vain = vainMeetings[InOrder(one, other)];
    vain.count += meetings;
    vain.last = now;
  };
  count(record.host.customer, record.guest.customer, isShort ? 1 : limits::vainMeetings);
  for (const MatchRecord::Side* side : {&record.host, &record.guest})
    if (KeepsWaiting(record, side->customer, now)) {
      count(side->customer, everybody, 1);
      silent[side->customer] = now;
    }
}

// The other one hears it from the room. Whoever waited for the player's own word, which may never come, would
// count as silent.
void MatchRoomHall::Report(const std::string& room, const std::string& userId, int64_t now) {
  const auto found = records.find(room);
  const auto open = rooms.find(room);
  if (found == records.end() || open == rooms.end() || !found->second.Report(userId, now)) return;
  for (RoomPlayer& player : open->second.room.players)
    if (player.userId == userId)
      TellProperties(open->second, player, {{"gameState", {{"battleStartSuccess", true}}}});
}

bool MatchRoomHall::Begin(const std::string& room, MatchRecord::Terms terms, int64_t now) {
  const auto found = records.find(room);
  if (found == records.end() || !found->second.Begin(std::move(terms), now)) return false;
  OpenRoom& open = rooms.at(room);
  open.room.options.isOpen = false;  // whoever came in later would meet somebody who has played already
  for (int* ttl : {&open.room.options.playerTtl, &open.room.options.emptyRoomTtl})
    *ttl = std::max(*ttl, static_cast<int>(MatchRecord::longestSilence));
  // Each hears at once that the other one has begun, and the guest which arenas were drawn. Whoever waited
  // for a word that never comes, or comes at the last moment, would count as silent, or as late.
  for (RoomPlayer& player : open.room.players) {
    MatchRecord& match = found->second;
    Json begun = match.Publish(match.Of(player.userId), {{"gameState", {{"battleStartSuccess", true}}}}, now);
    if (player.IsHost()) begun["roundOrder"] = match.terms.arenas;
    TellProperties(open, player, begun);  // who comes back tells them all once more
  }
  return true;
}

MatchRecord::Side* MatchRoomHall::RecordOf(const MatchRoom& room, const std::string& userId) {
  const auto found = records.find(room.name);
  if (found == records.end() || found->second.ended) return nullptr;
  MatchRecord::Side& side = found->second.Of(userId);
  return side.customer == userId ? &side : nullptr;
}

// While it is on, its record measures what one tells the other.
bool MatchRoomHall::MaySayAfterMatch(const Visitor& visitor, const Json& properties, int64_t now) {
  if (shares.IsUsedUp(limits::saidAfterMatch, visitor.userId, now)) return false;
  const size_t bytes = JsonText(properties).size() + MatchRecord::aroundWords;
  shares.Take(limits::saidAfterMatch, visitor.userId, now, static_cast<double>(bytes));
  return true;
}

void MatchRoomHall::Forgive(int64_t silence, int64_t now) {
  for (auto& [room, record] : records)
    for (int64_t* since : {&record.moved, &record.host.heard, &record.host.lost, &record.host.arrives,
                           &record.guest.heard, &record.guest.lost, &record.guest.arrives})
      if (*since) *since = std::min(*since + silence, now);
}

const MatchRecord* MatchRoomHall::Record(const std::string& room) const {
  const auto found = records.find(room);
  return found == records.end() ? nullptr : &found->second;
}
