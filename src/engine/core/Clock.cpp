#include "engine/core/Clock.h"

#include <ctime>

#include "engine/core/TimeOfDay.h"

void Clock::Advance(double seconds) {
  delta = seconds * scale;
  time += delta;
  handUtc += seconds * 1000;
  ++frame;
}

int64_t Clock::UtcNow() const { return byHand ? static_cast<int64_t>(handUtc) : TimeOfDay::Now(); }

int Clock::LocalOffset() const {
  if (byHand) return handOffset;
  const std::time_t now = UtcSeconds();
  std::tm local{};
  localtime_r(&now, &local);
  return static_cast<int>(local.tm_gmtoff);
}

void Clock::DriveByHand(int64_t utcMilliseconds, int localOffsetSeconds) {
  byHand = true;
  handUtc = static_cast<double>(utcMilliseconds);
  handOffset = localOffsetSeconds;
}

double Clock::RealSeconds() {
  timespec time{};
  clock_gettime(CLOCK_BOOTTIME, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}
