#include "operator/Packs.h"

#include "engine/data/Records.h"
#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

void AddPacks(Operator& host) {
  constexpr int welcomePack = 1;
  host.customers.welcomes.push_back(
      [&host](const std::string& customer, int64_t now) { host.packs.Grant(customer, welcomePack, now); });

  host.router.Put("store/pack/{pack}", [](Call& call) -> Response {
    const Json rows = call.host.packs.Open(call.customerId, call.Number("pack"), call.now);
    call.host.achievements.Look(call.customerId, call.locale, call.now);
    return rows;
  });
  host.router.Get("rewards/task/claim/{task}/{channel}", [](Call& call) -> Response {
    return call.host.packs.StarterPack(call.customerId, call.Number("task"), call.now);
  });
  host.router.Get("store/packModel/{model}", [](Call& call) -> Response {
    Json model = call.host.database.Read(DataPath("pack_model").Child(call.Part("model")));
    if (model.is_null()) throw Refusal(404, "No such pack");
    model["name"] = call.Localised("LK_" + ValueOr(model, "name", ""));
    return model;
  });
}
