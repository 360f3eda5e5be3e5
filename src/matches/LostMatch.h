#pragma once
#include "battle/engine/records/LiveMatchRecord.h"
#include "engine/core/Routine.h"

// A live match in which this game was killed. At the next start the player goes on where it stood, or sees
// how it ended without them.
class LostMatch {
 public:
  // For the launch, once the player is loaded. Opens the next scene itself when there is such a match.
  static Routine TakeUp(bool& isTakenUp);
  // The same for a match that has ended without this device: opens the result's scene when it has a winner.
  static Routine ShowEnd(LiveMatchRecord match, bool isRoomGone, bool& isShown);
};
