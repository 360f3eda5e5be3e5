#include "operator/Shares.h"

#include <algorithm>
#include <ctime>

#include "operator/Message.h"

void Shares::Add(const std::string& whose, int64_t most, int64_t pause, int64_t now, int64_t amount) {
  constexpr int64_t longest = 3600'000;
  if (taken.size() >= mostKept) {
    std::erase_if(taken, [&](const auto& one) { return now - one.second.since > longest; });
    mostKept = std::max(mostKept, 2 * taken.size());
  }
  Taken& own = taken[whose];
  if (own.count == 0 || own.since > now) own.since = now;
  const int64_t back = std::min<int64_t>(own.count, (now - own.since) / pause);
  own.count -= back;
  own.since += back * pause;
  if (own.count >= most) throw Refusal(429, "Too many tries. Please wait a minute.");
  own.count += amount;
}

void Shares::AddTime(const std::string& account, int64_t microseconds, int64_t now) {
  constexpr int64_t unit = 50;  // comes back each millisecond
  Add("time " + account, 250'000 / unit, 1, now, microseconds / unit);
}

void Shares::Forget(const std::string& whose) {
  if (const auto own = taken.find(whose); own != taken.end() && --own->second.count <= 0) taken.erase(own);
}

int64_t MicrosecondsWorked() {
  timespec worked{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &worked);
  return worked.tv_sec * 1'000'000 + worked.tv_nsec / 1000;
}
