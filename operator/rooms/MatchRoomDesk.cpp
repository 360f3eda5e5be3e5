#include "operator/rooms/MatchRoomDesk.h"

#include "operator/Limits.h"
#include "operator/database/Connections.h"

// All that a game may have to say after some seconds without a connection; everybody else waits meanwhile.
constexpr size_t mostAtOnce = 100;

MatchRoomDesk::MatchRoomDesk(Connections& connections, bool isShared)
    : isShared(isShared), hall([&connections](const std::string& connection, const Json& event) {
        connections.SendNow(connection, JsonText(event));
      }) {}

void MatchRoomDesk::Enter(const std::string& connection, const std::string& customer,
                          const std::string& version, std::set<std::string> avoided, std::string nickname) {
  const std::lock_guard lock(mutex);
  // Asked again because the answer got lost: the player may be in a room by now.
  if (guests.try_emplace(connection, Guest{customer}).second)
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
  const auto known = guests.find(connection);
  if (known == guests.end()) return Refusal(404, "Not among the match rooms", {}, 404).Answer();
  const std::string& customer = known->second.customer;
  if (isShared && shares.IsUsedUp(limits::timeOfOne, customer, now)) return AskLater().Answer();
  const double began = SecondsWorked();
  Response answer = Take(connection, known->second, body, now);
  shares.Take(limits::timeOfOne, customer, now, SecondsWorked() - began);
  return answer;
}

Response MatchRoomDesk::Take(const std::string& connection, Guest& guest, const std::string& text,
                             int64_t now) {
  const auto body = TryParseJson(text);
  const Json* requests = body ? FindMember(*body, "requests") : nullptr;
  if (!requests || !requests->is_array()) return BadRequest("Expected a list of requests").Answer();
  if (requests->size() > mostAtOnce) return BadRequest("Too many requests at once").Answer();
  int64_t number = ValueOr(*body, "first", int64_t{0});
  if (number > guest.taken) return Json(true);  // what comes before is still on its way
  for (const Json& request : *requests) {
    if (number++ != guest.taken) continue;
    ++guest.taken;
    hall.Handle(connection, request, now);
  }
  return Json(true);
}

void MatchRoomDesk::Lose(const std::string& connection, int64_t now) {
  const std::lock_guard lock(mutex);
  if (guests.erase(connection)) hall.Lose(connection, now);
}

void MatchRoomDesk::Expire(int64_t now) {
  const std::lock_guard lock(mutex);
  hall.Expire(now);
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
