#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "operator/database/DataPath.h"

// One line to each running game, over which events are pushed. What a request sends waits until the request
// has succeeded (`Keep`) and its changes are on the disk (`Deliver`), and then, in order, until the game
// takes it, on whatever thread that happens.
class Connections {
 public:
  // Returns the connection's name, which nobody can guess. `wake` is called on any thread when there are
  // events to take, or when the connection has ended.
  std::string Open(std::function<void()> wake = {});
  void Close(const std::string& connection);
  bool IsOpen(const std::string& connection);
  // By a player who has signed in and has few others.
  bool IsNeeded(const std::string& connection);
  std::vector<std::string> Of(const std::string& uid);
  std::string AccountOf(const std::string& connection);  // empty before one has signed in

  // Refuses a connection that has ended or that another account uses.
  void Check(const std::string& connection, const std::string& uid);
  void Listen(const std::string& connection, const std::string& uid, const std::string& listener,
              const DataPath& path);
  void StopListening(const std::string& connection, const std::string& uid, const std::string& listener);

  struct Listener {
    std::string connection, name;
    DataPath path;
    bool operator<(const Listener& other) const {
      return std::tie(connection, name) < std::tie(other.connection, other.name);
    }
  };
  // Those that a change at this place concerns: at it, above it and below it. `uid`: of one account only.
  std::vector<Listener> ListenersAt(const DataPath& path, const std::optional<std::string>& uid = {});

  void Send(const std::string& connection, std::string event);
  // What hangs on no change.
  void SendNow(const std::string& connection, std::string event);
  void Keep();
  void Forget();
  void Deliver();
  void ForgetAll();
  // JSON texts, of so many bytes, but at least one. Those that were taken before have arrived.
  std::vector<std::string> Take(const std::string& connection, size_t most = SIZE_MAX);

 private:
  struct Connection {
    std::function<void()> wake;
    std::string uid;  // of the first account that uses it
    std::map<std::string, DataPath> listeners;
    std::vector<std::string> events;
    size_t bytesWaiting = 0, bytesTaken = 0;  // the latter are on their way
  };

  std::mutex mutex;
  std::map<std::string, Connection> open;
  std::map<std::string, std::vector<std::string>> lines;  // by account
  std::map<std::string, std::set<Listener>> places;       // listeners by the store key of their place
  using Events = std::vector<std::pair<std::string, std::string>>;  // connection and text
  Events sent, kept;
  std::map<std::string, size_t> bytesSent;  // to each connection
  size_t bytesWaiting = 0;                  // for all of them

  Connection& Find(const std::string& connection, const std::string& uid);
  size_t ListenersBeside(const Connection& state) const;
  void Remove(const std::string& connection, const std::string& listener, const DataPath& path);
  void Push(const std::string& connection, std::string event);
  void CloseLocked(const std::string& connection);
};
