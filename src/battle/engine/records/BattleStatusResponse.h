#pragma once
#include "engine/data/Records.h"

// What the backend knows of a match.
struct BattleStatusResponse {
  std::string status;  // "COMPLETED", "VOID", or it still runs
  std::string host, guest;
  std::string hostId, guestId;  // customer ids
  bool hostWon = false, guestWon = false;
  bool WonBy(const std::string& customer) const {
    return (hostId == customer && hostWon) || (guestId == customer && guestWon);
  }

  template <class V>
  void Members(V&& v) {
    v("status", status);
    v("host", host);
    v("guest", guest);
    v("hostId", hostId);
    v("guestId", guestId);
    v("hostWon", hostWon);
    v("guestWon", guestWon);
  }
};
