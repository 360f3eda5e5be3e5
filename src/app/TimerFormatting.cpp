#include "app/TimerFormatting.h"

#include "app/Localised.h"

namespace {
constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour;
}

std::string TimerFormatting::GetShortFormattedEndDateForSeconds(int64_t seconds) {
  if (seconds >= day) return Localised::Of("[NUMBER]d [NUMBER]h", seconds / day, seconds % day / hour);
  if (seconds >= hour) return Localised::Of("[NUMBER]h [NUMBER]m", seconds / hour, seconds % hour / minute);
  return Localised::Of("[NUMBER]m [NUMBER]s", seconds / minute, seconds % minute);
}

// A day that has begun counts.
std::string TimerFormatting::GetFormattedTimeStringFromSeconds(int64_t seconds) {
  if (seconds >= day) return Localised::Of("[Number] Days", seconds / day + 1);
  if (seconds >= hour)
    return Localised::Of(seconds / hour == 1 ? "[NUMBER] Hr" : "[NUMBER] Hrs", seconds / hour);
  return Localised::Of(seconds / minute > 1 ? "TIMER_[NUMBER] Mins" : "TIMER_[NUMBER] Min", seconds / minute);
}

std::string TimerFormatting::GetAge(int64_t seconds) {
  struct Unit {
    int64_t seconds;
    const char *one, *many;
  };
  constexpr Unit units[] = {{day, "[NUMBER] day ago", "[NUMBER] days ago"},
                            {hour, "[NUMBER] hour ago", "[NUMBER] hours ago"},
                            {minute, "[NUMBER] minute ago", "[NUMBER] minutes ago"}};
  for (const auto& [length, one, many] : units)
    if (const int64_t count = seconds / length; count > 0)
      return Localised::Of(count == 1 ? one : many, count);
  return Localised::Of("Just now");
}
