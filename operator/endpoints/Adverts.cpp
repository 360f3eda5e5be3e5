#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

// Rewards for watched adverts, a few times a day.
namespace {

constexpr int64_t day = 24 * 3600 * 1000, length = 3000;

struct Payment {
  const char* currency;
  int64_t reward, mostADay;
};
const Payment& PaidOn(const Call& call) {
  static const std::map<int64_t, Payment> channels = {{10, {Customers::gems, 5, 25}},  // after a match won
                                                      {20, {Customers::gems, 5, 25}},  // or lost
                                                      {30, {Customers::spins, 1, 5}},
                                                      {40, {Customers::tradeTokens, 1, 3}}};
  const auto channel = channels.find(call.Number("channel"));
  if (channel == channels.end()) throw Refusal(404, "No such advert");
  return channel->second;
}

int64_t Earned(Call& call) {
  return call.host.store
      .Value<int64_t>("SELECT earned FROM advert WHERE customer = ? AND channel = ? AND day = ?",
                      call.customerId, call.Number("channel"), call.now / day)
      .value_or(0);
}

Response Status(Call& call) {
  const auto& [currency, reward, mostADay] = PaidOn(call);
  return Json{{"limit",
               {{"resetEpoch", (call.now / day + 1) * day / 1000},
                {"currency", {{currency, {{"current", Earned(call)}, {"max", mostADay}}}}}}},
              {"reward", {{"currency", {{currency, reward}}}}}};
}

// Nobody watches two at once.
Response Show(Call& call) {
  const Payment& paid = PaidOn(call);
  if (Earned(call) + paid.reward > paid.mostADay) throw Refusal(409, "No more adverts today");
  call.host.store.Run("INSERT OR REPLACE INTO advertOnScreen VALUES (?, ?, ?)", call.customerId,
                      call.Number("channel"), call.now + length);
  return Json{{"seconds", length / 1000}};
}

// Pays for the advert that was handed out, once it can have been seen to its end.
Response Watched(Call& call) {
  const auto& [currency, reward, mostADay] = PaidOn(call);
  // One that ends later than any can was shown while the clock was ahead.
  if (!call.host.store.Run(
          "DELETE FROM advertOnScreen WHERE customer = ? AND channel = ? AND (ends <= ? OR ends > ?)",
          call.customerId, call.Number("channel"), call.now, call.now + length))
    throw Refusal(400, "No advert was seen to its end");
  call.host.store.Run("INSERT OR REPLACE INTO advert VALUES (?, ?, ?, ?)", call.customerId,
                      call.Number("channel"), call.now / day, Earned(call) + reward);
  call.host.customers.Pay(call.customerId, currency, reward);
  return Status(call);
}

// Of all channels together. Each of them pays more than once a day, so there is no waiting within it.
Response Seen(Call& call) {
  const auto seen = call.host.store
                        .Value<int64_t>("SELECT count(*) FROM advert WHERE customer = ? AND day = ?",
                                        call.customerId, call.now / day)
                        .value_or(0);
  return Json{{"waitTime", 0}, {"number", seen}, {"nextNumber", seen + 1}};
}

}  // namespace

void AddAdverts(Operator& host) {
  host.store.Define(
      "CREATE TABLE IF NOT EXISTS advert (customer INTEGER, channel INTEGER, day INTEGER, earned INTEGER NOT "
      "NULL, PRIMARY KEY (customer, channel, day)) WITHOUT ROWID");
  host.store.Define(
      "CREATE TABLE IF NOT EXISTS advertOnScreen (customer INTEGER PRIMARY KEY, channel INTEGER NOT NULL, "
      "ends INTEGER NOT NULL)");
  host.router.Get("pavix/status", Seen);
  host.router.Get("pavixChannel/status/{channel}", Status);
  // Asked by the game's own advert panel, in place of a network that would show adverts.
  host.router.Post("pavixChannel/show/{channel}", Show);
  host.router.Post("pavixChannel/watched/{channel}", Watched);
}
