#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

// The season pass runs along with the league: a tier is reached every so many points.
namespace {

constexpr int64_t tier = 100, lastTier = 3000;

Response Status(Call& call) {
  const Season season = call.host.seasons.At(Channel::League, call.now);
  const int64_t points = call.host.customers.Balance(call.customerId, "4010");
  const int64_t reached = std::min(points / tier * tier, lastTier);
  return Json{{"code", "SEASON" + std::to_string(season.number)},
              {"start_date", season.start},
              {"end_date", season.end},
              {"status", season.IsRunning(call.now) ? "active" : "closed"},
              {"bp", points},
              {"bp_max_threshold", lastTier},
              {"bp_tier_requirement", tier},
              {"bp_tier_progress", points - reached},
              {"bp_tier_previous", reached},
              {"bp_tier_next", reached < lastTier ? reached + tier : 0}};
}

}  // namespace

void AddSeasonPass(Operator& host) { host.router.Get("rewards/battlePass/status", Status); }
