#pragma once
#include <cstdint>

// The device's own clock, in milliseconds since 1970. A phone's may be wrong by days, until somebody who
// knows better has told.
struct DeviceClock {
  static int64_t Now();
  static void SetRight(int64_t utcMilliseconds);
};
