#pragma once
#include <cstdint>

#include "engine/core/Answer.h"

// What is offered to a player who has reached a new rank, for a time only.
struct LevelUpOffer {
  static void Earn();             // when the player's rank hasn't had its offer yet
  static Answer<bool> ShowNew();  // once after it was earned; false when there is nothing to show
  static Answer<bool> Show();     // false when none is sold for the rank
  static int64_t SecondsLeft();   // 0 without an offer that has been shown
};
