#include "engine/core/DeviceClock.h"

#include <atomic>
#include <chrono>

namespace {

std::atomic<int64_t> error = 0;

int64_t AsTheDeviceSays() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

}  // namespace

int64_t DeviceClock::Now() { return AsTheDeviceSays() - error; }
void DeviceClock::SetRight(int64_t utcMilliseconds) { error = AsTheDeviceSays() - utcMilliseconds; }
