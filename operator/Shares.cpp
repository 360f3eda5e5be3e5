#include "operator/Shares.h"

#include <algorithm>
#include <ctime>

#include "operator/Limits.h"

namespace {

constexpr const char* tooMuch = "Too many tries. Please wait a minute.";

std::string KeyOf(const Limit& limit, const std::string& whose) { return limit.what + (' ' + whose); }

}  // namespace

void Shares::Check(const Limit& limit, const std::string& whose, int64_t now) const {
  if (IsUsedUp(limit, whose, now)) throw Refusal(429, tooMuch);
}

void Shares::Try(const Limit& limit, const std::string& whose, int64_t now) {
  Check(limit, whose, now);
  Take(limit, whose, now);
}

bool Shares::IsUsedUp(const Limit& limit, const std::string& whose, int64_t now) const {
  return Taken(limit, whose, now) >= limit.most;
}

double Shares::Taken(const Limit& limit, const std::string& whose, int64_t now) const {
  const std::lock_guard lock(mutex);
  const auto found = accounts.find(KeyOf(limit, whose));
  return found == accounts.end() ? 0 : StillTaken(limit, found->second, now);
}

double Shares::StillTaken(const Limit& limit, const Account& account, int64_t now) {
  if (account.since > now) return 0;  // the clock was set back
  const double seconds = static_cast<double>(now - account.since) / 1000;
  return std::max(0.0, account.taken - seconds * limit.back);
}

void Shares::Take(const Limit& limit, const std::string& whose, int64_t now, double amount) {
  const std::lock_guard lock(mutex);
  if (accounts.size() >= mostKept) {
    std::erase_if(accounts,
                  [&](const auto& one) { return one.second.ends <= now || one.second.since > now; });
    mostKept = std::max(mostKept, 2 * accounts.size());
  }
  Account& account = accounts[KeyOf(limit, whose)];
  const double taken = StillTaken(limit, account, now) + amount;
  account = {taken, now, now + static_cast<int64_t>(1000 * taken / limit.back)};
}

void Shares::GiveBack(const Limit& limit, const std::string& whose) {
  const std::lock_guard lock(mutex);
  if (const auto found = accounts.find(KeyOf(limit, whose));
      found != accounts.end() && --found->second.taken <= 0)
    accounts.erase(found);
}

Refusal AskLater() { return {503, tooMuch, {}, 503}; }

double SecondsWorked() {
  timespec worked{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &worked);
  return static_cast<double>(worked.tv_sec) + static_cast<double>(worked.tv_nsec) * 1e-9;
}
