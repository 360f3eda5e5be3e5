#pragma once
#include <deque>
#include <functional>
#include <memory>
#include <string>

#include "engine/data/Http.h"

class Clock;
class Network;
class SignIn;

// One request to the database. It is sent again until there is an answer, or until its time is over.
struct DatabaseRequest {
  std::string method;
  std::string path;  // below the operator's address
  std::string body;
  HttpHeaders headers;
  std::string id;                     // carried out once under this id, unless empty
  double longest = 0;                 // seconds from asking to the last moment for an answer; 0 for ever
  std::function<bool()> stillWanted;  // asked before it is sent; empty for always
  std::function<void()> started;      // it goes out now
  std::function<void(const HttpResponse&)> done;  // exactly once, unless it is no longer wanted
  bool listens = false;                           // begins or ends to follow a place
  bool IsWrite() const { return method != "GET" && !listens; }
};

// Writes go out one after the other, in order. Reads and listeners go out together; they wait for the writes
// before them, so they see them.
class DatabaseRequests {
 public:
  DatabaseRequests(Network& network, SignIn& signIn, const Clock& clock)
      : network(network), signIn(signIn), clock(clock) {}

  void Add(DatabaseRequest request);
  // Sends the writes that still wait, all at once, and forgets everything else.
  void Flush();
  void Poll();

 private:
  struct Entry {
    DatabaseRequest request;
    double asked = 0;
    double nextTry = 0;
    int tries = 0;
    bool renewedToken = false;
    bool sent = false;
    bool finished = false;
  };
  using EntryPtr = std::shared_ptr<Entry>;

  Network& network;
  SignIn& signIn;
  const Clock& clock;
  std::deque<EntryPtr> queue;

  bool MaySend(size_t index) const;
  void Send(const EntryPtr& entry, bool renewToken);
  void Answered(const EntryPtr& entry, const HttpResponse& response);
  void TryLater(const EntryPtr& entry);
  void Finish(const EntryPtr& entry, const HttpResponse& response);
  HttpRequest Prepare(const DatabaseRequest& request, const std::string& token) const;
};
