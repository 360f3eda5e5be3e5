#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Http.h"
#include "engine/data/Json.h"

class Clock;

// A request on its way. Its answer comes in a later frame, exactly once, whatever happens:
//
//   auto call = network.Send({.url = network.Address() + "public"});
//   co_await Until([call] { return call->Done(); });
//   if (call->response.Ok()) ...
class NetworkCall {
 public:
  HttpResponse response;  // status 0: there was no answer, and `error` says why
  bool Done() const { return done; }

 private:
  friend class Network;
  HttpRequest request;
  std::function<void(const HttpResponse&)> completion;
  double sent = 0;
  int64_t frame = 0;
  std::optional<double> due;  // the answer has arrived, and is held back until then
  bool done = false;
};
using NetworkCallPtr = std::shared_ptr<NetworkCall>;

// The line over which the operator pushes events. It closes when it is destroyed.
class EventLine {
 public:
  virtual ~EventLine() = default;
  virtual const std::string& Name() const = 0;  // empty until the line is open
  virtual bool Ended() const = 0;
  virtual std::vector<Json> Take() = 0;
};

// What can go wrong on the way, for tests and scripted runs.
struct NetworkFaults {
  bool offline = false;               // the device has no connection
  bool silent = false;                // it has one, but nothing gets through
  double delay = 0;                   // seconds by which every answer is late
  int lostAnswers = 0;                // so many requests are carried out, but their answers never arrive
  std::optional<std::string> answer;  // what every answer says, instead of the truth
  std::string only;                   // the part of an address that the last three apply to; empty for all
};

// The road to the outside.
class Network {
 public:
  explicit Network(const Clock& clock) : clock(clock) {}
  virtual ~Network() = default;

  // The operator's address; ends in "/".
  virtual std::string Address() const = 0;
  NetworkCallPtr Send(HttpRequest request, std::function<void(const HttpResponse&)> completion = {});
  // Never null; a line that can't be opened has ended.
  std::unique_ptr<EventLine> OpenLine();
  // False from the moment when nothing gets through until something does again. Whoever asks for something
  // waits for that.
  bool Reachable() const;

  // Once a frame.
  void Poll();
  // Waits, if need be for a moment, until what was sent has been carried out: for the end of the game.
  virtual void Settle() { Work(); }

  NetworkFaults faults;

 protected:
  // Sends; `Receive` is called later, from `Work`.
  virtual void Start(const NetworkCallPtr& call, const HttpRequest& request) = 0;
  virtual std::unique_ptr<EventLine> ConnectLine() = 0;
  virtual bool Connected() const { return true; }
  virtual void Work() = 0;
  void Receive(const NetworkCallPtr& call, HttpResponse response);

 private:
  class FaultyLine;
  bool IsFaulty(const NetworkCall& call) const;
  bool HasLine() const { return !faults.offline && Connected() && !isCut; }
  void Heed(const HttpResponse& response);
  void Knock();

  const Clock& clock;
  std::vector<NetworkCallPtr> arrived;
  bool isCut = false;                 // the operator couldn't be reached
  std::optional<double> silentSince;  // it could, and didn't answer
  bool isKnocking = false;
  double nextKnock = 0;
};
