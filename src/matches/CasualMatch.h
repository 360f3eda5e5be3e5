#pragma once
#include <memory>

#include "engine/core/Routine.h"

struct GameConfig;

// A match that counts, against a bot: for new players, and when no other player was found.
class CasualMatch {
 public:
  // Finds one of about the player's strength and tells the backend. Then the battle can be loaded.
  // With the configuration of a league it counts there.
  static Routine FindBot(bool& found, std::shared_ptr<GameConfig> league = nullptr);
};
