#pragma once
#include "engine/ui/TimedText.h"

// Numbers as the player's language writes them.
struct Numbers {
  static bool IsOne(int64_t count);                       // takes the singular
  static std::string Grouped(int64_t number);             // 12,480 or 12.480
  static std::string Decimal(double number, int places);  // 1.5 or 1,5
  static std::string Percent(double percent);             // 2.5% or 2,5 %
  static TimedText DayAndMonth(int64_t epochSeconds);     // June 14 or 14. Juni, in UTC
  static std::string Date(int64_t epochSeconds);          // 25/12/2026 or 25.12.2026, on this device
};
