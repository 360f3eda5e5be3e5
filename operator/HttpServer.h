#pragma once
#include <chrono>
#include <memory>
#include <string>

class Operator;

// Offers an operator over HTTP. "GET /events" opens a connection and streams its events: the first line of
// data is {"connection": "<name>"}. The connection ends with the stream.
class HttpServer {
 public:
  // `pulse` is how soon a game that went away is noticed.
  explicit HttpServer(Operator& host, std::chrono::milliseconds pulse = std::chrono::seconds(1));
  ~HttpServer();

  // Port 0 takes any free one. Returns the port, or 0 when it can't be had.
  int Bind(const std::string& address, int port);
  // Answers requests until `Stop` is called from another thread.
  void Run();
  void Stop();

 private:
  struct Sockets;
  Operator& host;
  std::unique_ptr<Sockets> sockets;
};
