#include "app/TimerFormatting.h"

#include "app/Localised.h"
#include "engine/core/World.h"

namespace {
constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour;

std::string Short(int64_t seconds) {
  using Time = TimerFormatting;
  const int64_t hours = Time::GetHoursExcludingDaysFromSeconds(seconds);
  if (seconds >= day) return Localised::Of("[NUMBER]d [NUMBER]h", Time::GetDaysFromSeconds(seconds), hours);
  if (hours > 0)
    return Localised::Of("[NUMBER]h [NUMBER]m", hours, Time::GetMinutesExcludingHoursFromSeconds(seconds));
  return Localised::Of("[NUMBER]m [NUMBER]s", seconds / minute, seconds % minute);
}

// A day that has begun counts.
std::string InLargestUnit(int64_t seconds) {
  if (seconds < minute) return Short(seconds);
  if (seconds >= day) return Localised::Of("[Number] Days", seconds / day + 1);
  if (seconds >= hour) return Localised::Count(seconds / hour, "[NUMBER] Hr", "[NUMBER] Hrs");
  return Localised::Count(seconds / minute, "TIMER_[NUMBER] Min", "TIMER_[NUMBER] Mins");
}

std::string Age(int64_t seconds) {
  struct Unit {
    int64_t seconds;
    const char *one, *many;
  };
  constexpr Unit units[] = {{day, "[NUMBER] day ago", "[NUMBER] days ago"},
                            {hour, "[NUMBER] hour ago", "[NUMBER] hours ago"},
                            {minute, "[NUMBER] minute ago", "[NUMBER] minutes ago"}};
  for (const auto& [length, one, many] : units)
    if (const int64_t count = seconds / length; count > 0) return Localised::Count(count, one, many);
  return Localised::Of("Just now");
}

}  // namespace

TimedText TimerFormatting::GetShortFormattedEndDateForSeconds(int64_t seconds) { return {seconds, Short}; }
TimedText TimerFormatting::GetFormattedTimeStringFromSeconds(int64_t seconds) {
  return {seconds, InLargestUnit};
}
TimedText TimerFormatting::GetAge(int64_t seconds) { return {seconds, Age, TimedText::year}; }

int64_t TimerFormatting::GetSecondsRemainingFromNowUntilDate(int64_t epochSeconds) {
  return epochSeconds - World::Current().clock.UtcSeconds();
}
