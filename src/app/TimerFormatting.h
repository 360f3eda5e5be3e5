#pragma once
#include <cstdint>
#include <string>

// Countdowns as the player reads them.
struct TimerFormatting {
  // "2d 5h", "5h 12m" or "12m 3s", in the player's language.
  static std::string GetShortFormattedEndDateForSeconds(int64_t seconds);
};
