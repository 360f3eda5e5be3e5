#pragma once
#include <map>
#include <set>
#include <string>

#include "app/Session.h"
#include "engine/core/Event.h"

class RequestOverlay;

// What all backend requests share: world.Get<Backend>(). The account layer and the overlay enter themselves
// here and leave when they go.
class Backend {
 public:
  static Backend& Current();

  SessionProvider* sessions = nullptr;
  RequestOverlay* overlay = nullptr;

  // Opens or renews the session, one exchange at a time: whoever else needs one meanwhile waits for it.
  // `refused` is a token that the backend no longer takes.
  Routine EnsureSession(std::string refused = {});

  // Ids of requests that ended without a clear answer, by what they asked for. The same one sent again, by
  // the player's next tap, takes its id over, so that the operator doesn't carry it out twice.
  std::map<std::string, std::string> unclearRequests;
  std::set<std::string> sent;  // the ids of all that were to change something
  // Those that nobody can give up, until the same one is sent again.
  std::map<std::string, RoutineHandle> goingOn;
  // The player has seen what came of the requests below this path: the same once more is a new wish.
  void Settle(const std::string& path);

  // Nobody waits any more for the requests made since then: the player wants to go on without them.
  void GiveUpWaiting(double since);
  bool HasGivenUp(double made) const { return made >= givenUpFrom && made < givenUpAt; }
  Event<const std::string&> answeredLate;  // the path of one that had been carried out all the same

  // What went wrong, in the player's words, and when they took note of it (game time). The same cause may
  // have stopped other requests that were under way by then.
  std::map<std::string, double> read;

 private:
  friend class WaitingForConnection;
  void WaitForConnection(bool waiting);

  RoutineHandle exchange;
  int waitingRequests = 0;
  double givenUpFrom = 0, givenUpAt = -1;  // game time
};

// The player is told for as long as anybody holds one: a routine, mostly, which may be ended at any moment,
// even by the end of the world.
class WaitingForConnection {
 public:
  WaitingForConnection();
  WaitingForConnection(const WaitingForConnection&) = delete;
  ~WaitingForConnection();
};
