#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

// Gems for watched adverts, a few times a day.
namespace {

constexpr int64_t day = 24 * 3600 * 1000;
constexpr const char* gems = "4000";
constexpr int64_t reward = 5, mostADay = 25;

// Each has a limit of its own, so nobody may make up more of them.
int64_t ChannelOf(Call& call) {
  constexpr int64_t matchWon = 10, matchLost = 20;
  const int64_t channel = call.Number("channel");
  if (channel != matchWon && channel != matchLost) throw Refusal(404, "No adverts on this channel");
  return channel;
}

int64_t Earned(Call& call) {
  return call.host.store
      .Value<int64_t>("SELECT earned FROM advert WHERE customer = ? AND channel = ? AND day = ?",
                      call.customerId, ChannelOf(call), call.now / day)
      .value_or(0);
}

Response Status(Call& call) {
  return Json{{"limit",
               {{"resetEpoch", (call.now / day + 1) * day / 1000},
                {"currency", {{gems, {{"current", Earned(call)}, {"max", mostADay}}}}}}},
              {"reward", {{"currency", {{gems, reward}}}}}};
}

Response Watched(Call& call) {
  const int64_t earned = Earned(call) + reward;
  if (earned > mostADay) throw Refusal(400, "No more adverts today");
  call.host.store.Run("INSERT OR REPLACE INTO advert VALUES (?, ?, ?, ?)", call.customerId, ChannelOf(call),
                      call.now / day, earned);
  call.host.customers.Pay(call.customerId, gems, reward);
  return Status(call);
}

}  // namespace

void AddAdverts(Operator& host) {
  host.store.Define(
      "CREATE TABLE IF NOT EXISTS advert (customer INTEGER, channel INTEGER, day INTEGER, earned INTEGER NOT "
      "NULL, PRIMARY KEY (customer, channel, day)) WITHOUT ROWID");
  host.router.Get("pavixChannel/status/{channel}", Status);
  host.router.Post("pavixChannel/watched/{channel}", Watched);  // told by the game's own advert panel
}
