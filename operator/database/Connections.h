#pragma once
#include <chrono>
#include <condition_variable>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "operator/database/DataPath.h"

// One line to each running game, over which changes are pushed. Events wait in order until they are taken,
// on whatever thread that happens.
class Connections {
 public:
  // Returns the connection's name, which nobody can guess.
  std::string Open();
  void Close(const std::string& connection);
  void CloseAll();

  // Refuses a connection that has ended or that another account uses.
  void Check(const std::string& connection, const std::string& uid);
  void Listen(const std::string& connection, const std::string& uid, const std::string& listener,
              const DataPath& path);
  void StopListening(const std::string& connection, const std::string& uid, const std::string& listener);
  using ListenerVisitor =
      std::function<void(const std::string& connection, const std::string& listener, const DataPath& path)>;
  void EachListener(const ListenerVisitor& visit);

  void Send(const std::string& connection, Json event);
  std::vector<Json> Take(const std::string& connection);
  // Waits for events; false once the connection has ended.
  bool Wait(const std::string& connection, std::chrono::milliseconds longest);

 private:
  struct Connection {
    std::string uid;  // of the first account that uses it
    std::map<std::string, DataPath> listeners;
    std::vector<Json> events;
  };

  std::mutex mutex;
  std::condition_variable changed;
  std::map<std::string, Connection> open;

  Connection& Find(const std::string& connection, const std::string& uid);
};
