#include "operator/rooms/MatchRoomDesk.h"

#include "operator/Shares.h"
#include "operator/database/Connections.h"

// All that a game may have to say after some seconds without a connection, and as many seconds as that takes.
// Everybody else waits meanwhile.
constexpr size_t mostAtOnce = 100;
constexpr double longestAtOnce = 0.005;

MatchRoomDesk::MatchRoomDesk(Connections& connections)
    : hall([&connections](const std::string& connection, const Json& event) {
        connections.SendNow(connection, JsonText(event));
      }) {}

void MatchRoomDesk::Enter(const std::string& connection, const std::string& customer,
                          const std::string& version, std::set<std::string> avoided, std::string nickname) {
  const std::lock_guard lock(mutex);
  // Asked again because the answer got lost: the player may be in a room by now.
  if (taken.try_emplace(connection).second)
    hall.Enter(connection, customer, version, std::move(avoided), std::move(nickname));
}

void MatchRoomDesk::Avoid(const std::string& one, const std::string& other, bool avoid) {
  const std::lock_guard lock(mutex);
  hall.Avoid(one, other, avoid);
}

void MatchRoomDesk::Rename(const std::string& customer, const std::string& nickname) {
  const std::lock_guard lock(mutex);
  hall.Rename(customer, nickname);
}

Response MatchRoomDesk::Take(const std::string& connection, const std::string& body, int64_t now) {
  const std::lock_guard lock(mutex);
  return Hear(connection, body, now);
}

std::optional<Response> MatchRoomDesk::TakeAtOnce(const std::string& connection, const std::string& body,
                                                  int64_t now) {
  const std::unique_lock lock(mutex, std::try_to_lock);
  return lock ? std::optional(Hear(connection, body, now)) : std::nullopt;
}

Response MatchRoomDesk::Hear(const std::string& connection, const std::string& text, int64_t now) {
  const auto guest = taken.find(connection);
  if (guest == taken.end()) return Refusal(404, "Not among the match rooms", {}, 404).Answer();
  const auto body = TryParseJson(text);
  const Json* requests = body ? FindMember(*body, "requests") : nullptr;
  if (!requests || !requests->is_array()) return BadRequest("Expected a list of requests").Answer();
  if (requests->size() > mostAtOnce) return BadRequest("Too many requests at once").Answer();
  int64_t number = ValueOr(*body, "first", int64_t{0});
  if (number > guest->second) return Json(true);  // what comes before is still on its way
  const double began = SecondsWorked();
  bool takesLong = false;
  for (const Json& request : *requests) {
    if (number++ != guest->second) continue;
    if (takesLong) return AskLater().Answer();  // the rest comes again
    ++guest->second;
    hall.Handle(connection, request, now);
    takesLong = SecondsWorked() - began > longestAtOnce;
  }
  return Json(true);
}

void MatchRoomDesk::Lose(const std::string& connection, int64_t now) {
  const std::lock_guard lock(mutex);
  if (taken.erase(connection)) hall.Lose(connection, now);
}

void MatchRoomDesk::Expire(int64_t now) {
  const std::lock_guard lock(mutex);
  hall.Expire(now);
}

void MatchRoomDesk::Report(const std::string& room, const std::string& customer, int64_t now) {
  const std::lock_guard lock(mutex);
  hall.Report(room, customer, now);
}

bool MatchRoomDesk::Begin(const std::string& room, MatchRecord::Terms terms, int64_t now) {
  const std::lock_guard lock(mutex);
  return hall.Begin(room, std::move(terms), now);
}

std::optional<MatchRecord> MatchRoomDesk::Record(const std::string& room) {
  const std::lock_guard lock(mutex);
  const MatchRecord* record = hall.Record(room);
  return record ? std::optional(*record) : std::nullopt;
}

void MatchRoomDesk::Forgive(int64_t silence, int64_t now) {
  const std::lock_guard lock(mutex);
  hall.Forgive(silence, now);
}

void MatchRoomDesk::ForgetRecord(const std::string& room) {
  const std::lock_guard lock(mutex);
  hall.ForgetRecord(room);
}
