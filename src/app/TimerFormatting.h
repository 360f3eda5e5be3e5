#pragma once
#include "engine/ui/TimedText.h"

// Countdowns and ages as the player reads them.
struct TimerFormatting {
  // "2d 5h", "5h 12m" or "12m 3s", in the player's language.
  static TimedText GetShortFormattedEndDateForSeconds(int64_t seconds);
  // In the largest unit alone: "3 days", "5 hours" or "12 minutes"; the last minute in seconds.
  static TimedText GetFormattedTimeStringFromSeconds(int64_t seconds);
  // "5 hours ago", or "Just now".
  static TimedText GetAge(int64_t seconds);
  // What goes on for longer needs no clock.
  static bool IsSecondsLessThanOneWeek(int64_t seconds) { return GetHoursFromSeconds(seconds) <= 7 * 24; }

  static int64_t GetHoursFromSeconds(int64_t seconds) { return seconds / 3600; }
  static int64_t GetDaysFromSeconds(int64_t seconds) { return seconds / 86'400; }
  static int64_t GetHoursExcludingDaysFromSeconds(int64_t seconds) {
    return GetHoursFromSeconds(seconds) % 24;
  }
  static int64_t GetMinutesExcludingHoursFromSeconds(int64_t seconds) { return seconds / 60 % 60; }
  static int64_t GetSecondsRemainingFromNowUntilDate(int64_t epochSeconds);  // negative once it is over
};
