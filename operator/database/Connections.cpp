#include "operator/database/Connections.h"

#include "operator/Message.h"
#include "operator/Tokens.h"

std::string Connections::Open() {
  const std::lock_guard lock(mutex);
  const std::string name = RandomText(18);
  open[name];
  return name;
}

void Connections::Close(const std::string& connection) {
  const std::lock_guard lock(mutex);
  open.erase(connection);
  changed.notify_all();
}

void Connections::CloseAll() {
  const std::lock_guard lock(mutex);
  open.clear();
  changed.notify_all();
}

Connections::Connection& Connections::Find(const std::string& connection, const std::string& uid) {
  const auto found = open.find(connection);
  if (found == open.end()) throw Refusal(404, "The connection has ended", {}, 404);
  if (found->second.uid.empty()) found->second.uid = uid;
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
  const std::lock_guard lock(mutex);
  Find(connection, uid).listeners.insert_or_assign(listener, path);
}

void Connections::StopListening(const std::string& connection, const std::string& uid,
                                const std::string& listener) {
  const std::lock_guard lock(mutex);
  Find(connection, uid).listeners.erase(listener);
}

void Connections::EachListener(const ListenerVisitor& visit) {
  struct Listener {
    std::string connection, name;
    DataPath path;
  };
  std::vector<Listener> listeners;
  {
    const std::lock_guard lock(mutex);
    for (const auto& [connection, state] : open) {
      for (const auto& [name, path] : state.listeners) listeners.push_back({connection, name, path});
    }
  }
  for (const Listener& listener : listeners) visit(listener.connection, listener.name, listener.path);
}

void Connections::Send(const std::string& connection, Json event) {
  const std::lock_guard lock(mutex);
  const auto found = open.find(connection);
  if (found == open.end()) return;
  found->second.events.push_back(std::move(event));
  changed.notify_all();
}

std::vector<Json> Connections::Take(const std::string& connection) {
  const std::lock_guard lock(mutex);
  const auto found = open.find(connection);
  return found == open.end() ? std::vector<Json>() : std::exchange(found->second.events, {});
}

bool Connections::Wait(const std::string& connection, std::chrono::milliseconds longest) {
  std::unique_lock lock(mutex);
  changed.wait_for(lock, longest, [&] {
    const auto found = open.find(connection);
    return found == open.end() || !found->second.events.empty();
  });
  return open.contains(connection);
}
