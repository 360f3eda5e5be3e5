#include <map>

#include "engine/data/Records.h"
#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

namespace {

// Experience as matches bring it, as much as is missing for the next level, and the first two of them.
void LevelUp(Call& call) {
  Standings& standings = call.host.standings;
  while (standings.RatingOf(call.customerId, Channel::Casual).Played() < 2)
    standings.Count(call.customerId, Channel::Casual, false,
                    standings.RatingOf(call.customerId, Channel::Casual).elo, call.now);
  const Json profile = call.host.database.Read(DataPath("cust_profiles/" + call.customerId));
  const int64_t missing = ValueOr(profile, "xpThreshold", int64_t{0}) - ValueOr(profile, "xp", int64_t{0});
  call.host.customers.GainXp(call.customerId, std::max<int64_t>(0, missing), call.now);
}

void GivePack(Call& call) {
  constexpr int championPack = 12;
  call.host.packs.Grant(call.customerId, championPack, call.now);
}

// Of a fusion card.
void GiveIngredients(Call& call) {
  for (const auto& [code, copies] : call.host.catalogue->FindCard("FOODCHAIN")->madeBy->from)
    call.host.ownership.ChangeCards(call.customerId, call.host.catalogue->FindCard(code)->id,
                                    {.count = copies}, call.now);
}

// Some players have the wheel twice as often.
void DoubleRewards(Call& call) {
  call.host.database.Write(DataPath("status_user/" + call.uid + "/flags/DOUBLE_REWARDS"), true, call.now);
}

}  // namespace

// What scripts that play the game may ask for. No operator of real players offers it.
void AddCheats(Operator& host) {
  if (!host.OffersCheats()) return;
  static const std::map<std::string, void (*)(Call&)> cheats{{"level up", LevelUp},
                                                             {"pack", GivePack},
                                                             {"ingredients", GiveIngredients},
                                                             {"double rewards", DoubleRewards}};
  host.router.Post("cheats/{name}", [](Call& call) -> Response {
    const auto cheat = cheats.find(call.Part("name"));
    if (cheat == cheats.end()) throw BadRequest("No such cheat");
    cheat->second(call);
    return Json::object();
  });
}
