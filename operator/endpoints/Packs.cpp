#include "operator/Packs.h"

#include "engine/data/Records.h"
#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

namespace {

// The pack with which a new player begins, by the task that is claimed for it. Claimed again, also for
// another one, it is the same pack.
Response ClaimStarterPack(Call& call) {
  Store& store = call.host.store;
  auto pack = store.Value<int64_t>("SELECT pack FROM starterPack WHERE customer = ?", call.customerId);
  if (!pack) {
    const Json packs = call.host.database.Read(DataPath("starter_packs/packs"));
    const auto chosen =
        std::ranges::find_if(packs, [&](const Json& each) { return each.at("task") == call.Number("task"); });
    if (chosen == packs.end()) throw Refusal(404, "No such pack");
    pack = call.host.packs.Grant(call.customerId, chosen->at("model"), call.now);
    store.Run("INSERT INTO starterPack VALUES (?, ?)", call.customerId, *pack);
  }
  const int model = *store.Value<int>("SELECT model FROM pack WHERE id = ?", *pack);
  return Json{{"pack", {{std::to_string(model), {*pack}}}}, {"source", "onboarding"}};
}

}  // namespace

void AddPacks(Operator& host) {
  host.store.Define(
      "CREATE TABLE IF NOT EXISTS starterPack (customer INTEGER PRIMARY KEY, pack INTEGER NOT NULL)");
  constexpr int welcomePack = 1;
  host.customers.welcomes.push_back([&host](const std::string& customer, int64_t now) {
    const int64_t pack = host.packs.Grant(customer, welcomePack, now);
    // Who begins with cards has no other pack to claim.
    if (!BeginsWithFirstRun(host, customer))
      host.store.Run("INSERT INTO starterPack VALUES (?, ?)", customer, pack);
  });

  host.router.Put("store/pack/{pack}", [](Call& call) -> Response {
    const Json rows = call.host.packs.Open(call.customerId, call.Number("pack"), call.now);
    call.host.achievements.Look(call.customerId, call.locale, call.now);
    return rows;
  });
  host.router.Get("rewards/task/claim/{task}/{channel}", ClaimStarterPack);
  host.router.Get("store/packModel/{model}", [](Call& call) -> Response {
    Json model = call.host.database.Read(DataPath("pack_model").Child(call.Part("model")));
    if (model.is_null()) throw Refusal(404, "No such pack");
    model["name"] = call.Localised("LK_" + ValueOr(model, "name", ""));
    return model;
  });
}
