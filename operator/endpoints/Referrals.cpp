#include "engine/data/Random.h"
#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

namespace {

constexpr std::string_view letters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";  // none that look alike

// Players type it, so it is short. It is made when it is asked for first, and stays.
std::string CodeOf(Store& store, const std::string& customer) {
  while (true) {
    if (auto code = store.Value<std::string>("SELECT code FROM referralCode WHERE customer = ?", customer))
      return *code;
    std::string code;
    for (int i = 0; i < 7; ++i) code += Chance().Pick(letters);
    store.Run("INSERT OR IGNORE INTO referralCode VALUES (?, ?)", customer, code);
  }
}

}  // namespace

// Players who bring in others.
void AddReferrals(Operator& host) {
  host.store.Define(
      "CREATE TABLE IF NOT EXISTS referralCode (customer INTEGER PRIMARY KEY, code TEXT NOT NULL UNIQUE)");
  host.router.Get("rewards/referral/tiered/status/{channel}", [](Call& call) -> Response {
    return Json{{"referralCode", CodeOf(call.host.store, call.customerId)}};
  });
}
