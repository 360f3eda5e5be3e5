/*
 * Adds the steady real-time counter to one stored offset, the epoch time at which that counter
 * stood at 0. Correct moves only this offset.
 */
#include "engine/core/TimeOfDay.h"

#include <algorithm>
#include <atomic>
#include <chrono>

#include "engine/core/Clock.h"

namespace {

int64_t SinceBoot() { return static_cast<int64_t>(Clock::RealSeconds() * 1000); }

std::atomic<int64_t>& Boot() {
  using namespace std::chrono;
  static std::atomic<int64_t> boot =
      duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count() - SinceBoot();
  return boot;
}

}  // namespace

int64_t TimeOfDay::Now() { return Boot() + SinceBoot(); }

void TimeOfDay::Correct(int64_t date, int64_t took) {
  constexpr int64_t precision = 1000;  // of the date
  // With date 5000 and took 300 the time must lie in 5000 to 6300: 5500 stays, 9000 becomes 6300.
  Boot() = std::clamp(Now(), date, date + precision + took) - SinceBoot();
}
