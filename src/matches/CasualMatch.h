#pragma once
#include "engine/core/Routine.h"

// A match that counts, against a bot: for new players, and when no other player was found.
class CasualMatch {
 public:
  // Finds one of about the player's strength and tells the backend. Then the battle can be loaded.
  static Routine FindBot(bool& found);
};
