#include "engine/core/TimeOfDay.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <ctime>

namespace {

// Also counts while the device sleeps.
int64_t SinceBoot() {
  timespec time{};
  clock_gettime(CLOCK_BOOTTIME, &time);
  return time.tv_sec * 1000 + time.tv_nsec / 1'000'000;
}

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
  Boot() = std::clamp(Now(), date, date + precision + took) - SinceBoot();
}
