#pragma once
#include <map>
#include <string>

#include "app/Session.h"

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

  // The id under which a request is carried out only once. A request that ended without a clear answer keeps
  // its id, so that the same one sent again, by the player's next tap, isn't paid for twice.
  std::string IdFor(const std::string& request);
  void Answered(const std::string& request) { unclear.erase(request); }

  void WaitForConnection(bool waiting);

 private:
  RoutineHandle exchange;
  std::map<std::string, std::string> unclear;
  int waitingRequests = 0;
};
