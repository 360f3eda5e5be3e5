#include "operator/Guesses.h"

#include <algorithm>

#include "operator/Message.h"

void Guesses::Add(const std::string& whose, int most, int64_t pause, int64_t now) {
  constexpr size_t mostKept = 10'000;
  constexpr int64_t longest = 3600'000;
  if (tries.size() >= mostKept)
    std::erase_if(tries, [&](const auto& one) { return now - one.second.since > longest; });
  Tries& own = tries[whose];
  if (own.count == 0 || own.since > now) own.since = now;
  const int64_t back = std::min<int64_t>(own.count, (now - own.since) / pause);
  own.count -= static_cast<int>(back);
  own.since += back * pause;
  if (own.count >= most) throw Refusal(429, "Too many tries. Please wait a minute.");
  ++own.count;
}

void Guesses::Forget(const std::string& whose) {
  if (const auto own = tries.find(whose); own != tries.end() && --own->second.count <= 0) tries.erase(own);
}
