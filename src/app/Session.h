#pragma once
#include <cstdint>
#include <string>

#include "engine/core/Routine.h"

// The backend's word that this player is signed in.
struct Session {
  std::string token;
  std::string customerId;
  int64_t sessionTTL = 0;   // milliseconds
  int64_t date = 0;         // when it was received, epoch milliseconds
  int64_t possessions = 0;  // how often balances or cards changed before it
  template <class V>
  void Members(V&& v) {
    v("token", token);
    v("customerId", customerId);
    v("sessionTTL", sessionTTL);
    v("possessions", possessions);
  }

  // With less than 30 seconds left it is renewed first.
  bool Usable(int64_t now) const { return !token.empty() && date + sessionTTL - now >= 30'000; }
};

// The account layer's side of the session. `RWGenericRequest` asks for one exchange at a time, and runs it to
// its end even when the screen that needed it closes.
class SessionProvider {
 public:
  virtual ~SessionProvider() = default;
  virtual const Session* CurrentSession() const = 0;  // null when there is none
  // Exchanges the account's proof for a new session and keeps it: POST authorisation/session, through a
  // request with `needsSession` off. Afterwards CurrentSession is the new one, or as before if it failed.
  virtual Routine OpenSession() = 0;
};
