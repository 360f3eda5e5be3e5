#include "app/TimerFormatting.h"

#include "app/Localised.h"

std::string TimerFormatting::GetShortFormattedEndDateForSeconds(int64_t seconds) {
  constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour;
  if (seconds >= day) return Localised::Of("[NUMBER]d [NUMBER]h", seconds / day, seconds % day / hour);
  if (seconds >= hour) return Localised::Of("[NUMBER]h [NUMBER]m", seconds / hour, seconds % hour / minute);
  return Localised::Of("[NUMBER]m [NUMBER]s", seconds / minute, seconds % minute);
}
