#include "account/CurrencyRequestWithRetry.h"

#include "account/AccountRequests.h"
#include "engine/core/Component.h"
#include "engine/data/Records.h"

namespace {

constexpr int mostTries = 10;

int64_t BalanceIn(const Json& balances, const std::string& currency, int64_t fallback) {
  const Json* value = FindMember(balances, currency);
  return value && value->is_object() ? ValueOr(*value, "balance", fallback)
                                     : ValueOr(balances, currency, fallback);
}

Routine Poll(std::string currency, int64_t before, std::function<void(bool)> block) {
  bool changed = false;
  for (int i = 0; i < mostTries && !changed; ++i) {
    if (i > 0) co_await Seconds(1);
    const auto request = co_await Send<CurrencyRequest>(currency);
    if (!request->succeeded) break;
    changed = BalanceIn(request->answer, currency, before) != before;
  }
  if (block) block(changed);
}

}  // namespace

RoutineHandle CurrencyRequestWithRetry::UpdateCurrencyWithRetry(Component& caller,
                                                                std::string currencyIDToCheck,
                                                                int64_t currentCurrencyCount,
                                                                std::function<void(bool)> block) {
  return caller.StartRoutine(Poll(std::move(currencyIDToCheck), currentCurrencyCount, std::move(block)));
}
