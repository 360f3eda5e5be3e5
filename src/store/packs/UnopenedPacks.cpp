#include "store/packs/UnopenedPacks.h"

#include "account/Customer.h"
#include "services/Services.h"

UnopenedPacks::UnopenedPacks(const Customer& player) {
  if (player.custId.empty()) return;
  Services::Current()
      .database.Reference("pack/" + player.custId)
      .On(DataEvent::Value, this, [this](const DataSnapshot& packs) { Take(packs.value); });
}

void UnopenedPacks::Take(const Json& packs) {
  waiting.clear();
  for (const Json& pack : packs) {
    if (!pack.is_object()) continue;
    waiting.push_back({.packModelID = std::to_string(ValueOr(pack, "pmid", 0)),
                       .id = std::to_string(ValueOr(pack, "id", int64_t{0}))});
  }
  picture.reset();
  if (waiting.empty()) return;
  const std::string first = waiting.front().packModelID;
  OpenPackData::LookOf(first).Then(this, [this, first](const RWPackModel& look) {
    if (!waiting.empty() && waiting.front().packModelID == first) picture = look.Asset("img");
  });
}
