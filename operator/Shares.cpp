#include "operator/Shares.h"

#include <algorithm>
#include <ctime>

namespace {
constexpr const char* tooMuch = "Too many tries. Please wait a minute.";
}

void Shares::Check(const std::string& whose, Size size, int64_t now) const {
  if (IsUsedUp(whose, size, now)) throw Refusal(429, tooMuch);
}

void Shares::Try(const std::string& whose, Size size, int64_t now) {
  Check(whose, size, now);
  Take(whose, size, now, 1);
}

bool Shares::IsUsedUp(const std::string& whose, Size size, int64_t now) const {
  return Taken(whose, size, now) >= size.most;
}

double Shares::Taken(const std::string& whose, Size size, int64_t now) const {
  const auto found = accounts.find(whose);
  if (found == accounts.end() || found->second.since > now) return 0;  // the clock was set back
  const double seconds = static_cast<double>(now - found->second.since) / 1000;
  return std::max(0.0, found->second.taken - seconds * size.back);
}

void Shares::Take(const std::string& whose, Size size, int64_t now, double amount) {
  constexpr int64_t longest = 3600'000;
  if (accounts.size() >= mostKept) {
    std::erase_if(accounts, [&](const auto& one) { return now - one.second.since > longest; });
    mostKept = std::max(mostKept, 2 * accounts.size());
  }
  accounts[whose] = {Taken(whose, size, now) + amount, now};
}

void Shares::Forget(const std::string& whose) {
  if (const auto found = accounts.find(whose); found != accounts.end() && --found->second.taken <= 0)
    accounts.erase(found);
}

Refusal AskLater() { return {503, tooMuch, {}, 503}; }

double SecondsWorked() {
  timespec worked{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &worked);
  return static_cast<double>(worked.tv_sec) + static_cast<double>(worked.tv_nsec) * 1e-9;
}
