#pragma once
#include <chrono>
#include <memory>
#include <string>

#include "operator/Limits.h"

class Operator;

// Offers an operator over HTTP, to many players with few threads. "GET /events" opens a connection and
// streams its events: the first line of data is {"connection": "<name>"}. The connection ends with the
// stream.
//
//   HttpServer server;
//   if (server.Bind("127.0.0.1", 8090)) server.Run(host);
class HttpServer {
 public:
  // A header of every answer. One without it isn't the operator's, but comes from somebody on the way: a
  // proxy, or a hotel that wants a login first.
  static constexpr const char* mark = "Curio-Operator";

  // A stream without events shows every `pulse` that it is alive. Behind a proxy on this machine, its header
  // "X-Forwarded-For" tells where a player is; nobody else's word for that counts.
  explicit HttpServer(std::chrono::milliseconds pulse = std::chrono::seconds(5), bool isBehindProxy = false,
                      size_t mostConnections = limits::connections);
  ~HttpServer();

  // Port 0 takes any free one. Returns the port, or 0 when it can't be had.
  int Bind(const std::string& address, int port);
  // Answers requests until `Stop` is called from another thread.
  void Run(Operator& host);
  void Stop();

 private:
  struct Sockets;
  class Service;
  const std::chrono::milliseconds pulse;
  const bool isBehindProxy;
  const size_t mostConnections;
  const std::unique_ptr<Sockets> sockets;
};
