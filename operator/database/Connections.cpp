#include "operator/database/Connections.h"

#include <algorithm>

#include "operator/Limits.h"
#include "operator/Message.h"
#include "operator/Tokens.h"

namespace {
// A game that takes nothing for so long is better off starting afresh.
constexpr size_t mostBytesWaiting = 8 << 20;
constexpr size_t mostInAll = 1'000'000'000;  // beyond it, whoever has most of it goes
}  // namespace

std::string Connections::Open(std::function<void()> wake) {
  const std::lock_guard lock(mutex);
  const std::string name = RandomText(18);
  open[name].wake = std::move(wake);
  return name;
}

void Connections::Close(const std::string& connection) {
  const std::lock_guard lock(mutex);
  CloseLocked(connection);
}

void Connections::CloseLocked(const std::string& connection) {
  const auto found = open.find(connection);
  if (found == open.end()) return;
  for (const auto& [listener, path] : found->second.listeners) Remove(connection, listener, path);
  if (const auto player = lines.find(found->second.uid); player != lines.end()) {
    std::erase(player->second, connection);
    if (player->second.empty()) lines.erase(player);
  }
  const auto wake = std::move(found->second.wake);
  bytesWaiting -= found->second.bytesWaiting;
  open.erase(found);
  if (wake) wake();
}

bool Connections::IsOpen(const std::string& connection) {
  const std::lock_guard lock(mutex);
  return open.contains(connection);
}

bool Connections::IsNeeded(const std::string& connection) {
  const std::lock_guard lock(mutex);
  const auto found = open.find(connection);
  return found != open.end() && !found->second.uid.empty() &&
         lines.at(found->second.uid).size() <= limits::linesKept;
}

std::vector<std::string> Connections::Of(const std::string& uid) {
  const std::lock_guard lock(mutex);
  const auto found = lines.find(uid);
  return found == lines.end() ? std::vector<std::string>() : found->second;
}

std::string Connections::AccountOf(const std::string& connection) {
  const std::lock_guard lock(mutex);
  const auto found = open.find(connection);
  return found == open.end() ? "" : found->second.uid;
}

Connections::Connection& Connections::Find(const std::string& connection, const std::string& uid) {
  const auto found = open.find(connection);
  if (found == open.end()) throw Refusal(404, "The connection has ended", {}, 404);
  if (found->second.uid.empty() && !uid.empty()) {
    std::vector<std::string>& others = lines[uid];
    if (others.size() >= limits::linesOfOne)
      throw Refusal(404, "Too many connections", {}, 404);  // the game opens another one later
    others.push_back(connection);
    found->second.uid = uid;
  }
  // A listener set before sign-in leaves the connection free for the account that signs in.
  if (!uid.empty() && found->second.uid != uid) throw Refusal(403, "Another account's connection", {}, 403);
  return found->second;
}

void Connections::Check(const std::string& connection, const std::string& uid) {
  const std::lock_guard lock(mutex);
  Find(connection, uid);
}

void Connections::Listen(const std::string& connection, const std::string& uid, const std::string& listener,
                         const DataPath& path) {
  constexpr size_t longest = 1000;  // all of them are kept
  if (listener.size() + path.StoreKey().size() > longest) throw BadRequest("The listener is too long");
  const std::lock_guard lock(mutex);
  Connection& state = Find(connection, uid);
  if (const auto known = state.listeners.extract(listener)) Remove(connection, listener, known.mapped());
  const size_t most = state.uid.empty() ? limits::listenersOfStranger : limits::listenersOfOne;
  if (ListenersBeside(state) >= most) throw BadRequest("Too many listeners");
  state.listeners.emplace(listener, path);
  places[path.StoreKey()].insert({connection, listener, path});
}

// With those that the player has over other lines.
size_t Connections::ListenersBeside(const Connection& state) const {
  const auto player = lines.find(state.uid);
  if (player == lines.end()) return state.listeners.size();
  size_t count = 0;
  for (const std::string& line : player->second) count += open.at(line).listeners.size();
  return count;
}

void Connections::StopListening(const std::string& connection, const std::string& uid,
                                const std::string& listener) {
  const std::lock_guard lock(mutex);
  Connection& state = Find(connection, uid);
  const auto known = state.listeners.find(listener);
  if (known == state.listeners.end()) return;
  Remove(connection, listener, known->second);
  state.listeners.erase(known);
}

void Connections::Remove(const std::string& connection, const std::string& listener, const DataPath& path) {
  const auto place = places.find(path.StoreKey());
  if (place == places.end()) return;
  place->second.erase({connection, listener, {}});
  if (place->second.empty()) places.erase(place);
}

std::vector<Connections::Listener> Connections::ListenersAt(const DataPath& path,
                                                            const std::optional<std::string>& uid) {
  const std::lock_guard lock(mutex);
  std::vector<Listener> found;
  const auto add = [&](const auto& place) {
    std::ranges::copy_if(place->second, std::back_inserter(found), [&](const Listener& listener) {
      return !uid || open.at(listener.connection).uid == *uid;
    });
  };
  for (size_t depth = 0; depth <= path.Size(); ++depth) {
    if (const auto above = places.find(path.First(depth).StoreKey()); above != places.end()) add(above);
  }
  const std::string key = path.StoreKey(), below = key + DataPath::separator;
  for (auto place = path.IsRoot() ? places.upper_bound("") : places.lower_bound(below);
       place != places.end() && (path.IsRoot() || place->first.starts_with(below)); ++place)
    add(place);
  return found;
}

// Many listeners of one game may each want a copy of the same large value: it is closed before all are made.
void Connections::Send(const std::string& connection, std::string event) {
  const std::lock_guard lock(mutex);
  if (!open.contains(connection)) return;
  sent.emplace_back(connection, std::move(event));
  if ((bytesSent[connection] += sent.back().second.size()) <= mostBytesWaiting) return;
  std::erase_if(sent, [&](const auto& one) { return one.first == connection; });
  CloseLocked(connection);
}

void Connections::Keep() {
  const std::lock_guard lock(mutex);
  std::ranges::move(sent, std::back_inserter(kept));
  sent.clear();
  bytesSent.clear();
}

void Connections::Forget() {
  const std::lock_guard lock(mutex);
  sent.clear();
  bytesSent.clear();
}

void Connections::SendNow(const std::string& connection, std::string event) {
  const std::lock_guard lock(mutex);
  Push(connection, std::move(event));
}

void Connections::Deliver() {
  const std::lock_guard lock(mutex);
  for (auto& [connection, event] : std::exchange(kept, {})) Push(connection, std::move(event));
}

void Connections::Push(const std::string& connection, std::string event) {
  const auto found = open.find(connection);
  if (found == open.end()) return;
  Connection& state = found->second;
  state.bytesWaiting += event.size();
  bytesWaiting += event.size();
  const bool isFirst = state.events.empty();
  state.events.push_back(std::move(event));
  if (state.bytesWaiting > mostBytesWaiting) {
    CloseLocked(connection);
  } else if (isFirst && state.wake) {
    state.wake();
  }
  const auto waiting = [](const auto& one) { return one.second.bytesWaiting; };
  if (bytesWaiting > mostInAll) CloseLocked(std::ranges::max_element(open, {}, waiting)->first);
}

void Connections::ForgetAll() {
  const std::lock_guard lock(mutex);
  sent.clear();
  kept.clear();
  bytesSent.clear();
}

std::vector<std::string> Connections::Take(const std::string& connection, size_t most) {
  const std::lock_guard lock(mutex);
  const auto found = open.find(connection);
  if (found == open.end()) return {};
  Connection& state = found->second;
  std::vector<std::string>& events = state.events;
  size_t bytes = 0;
  auto end = events.begin();
  while (end != events.end() && (bytes == 0 || bytes + end->size() <= most)) bytes += (end++)->size();
  std::vector<std::string> taken(std::make_move_iterator(events.begin()), std::make_move_iterator(end));
  events.erase(events.begin(), end);
  const size_t arrived = std::exchange(state.bytesTaken, bytes);
  state.bytesWaiting -= arrived;
  bytesWaiting -= arrived;
  return taken;
}
