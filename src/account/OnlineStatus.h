#pragma once

// A player's presence as others see it.
enum class OnlineStatus {
  Offline = 0,
  Online = 1,
  Busy = 2,          // in a battle, or the game is paused
  DoNotDisturb = 3,  // by the player's choice
};
