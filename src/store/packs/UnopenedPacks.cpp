#include "store/packs/UnopenedPacks.h"

#include <algorithm>

#include "account/Customer.h"
#include "services/Services.h"

UnopenedPacks::UnopenedPacks(const Customer& player) {
  if (player.custId.empty()) return;
  Services::Current()
      .database.Reference("pack/" + player.custId)
      .On(DataEvent::Value, this, [this](const DataSnapshot& packs) { Take(packs.value); });
}

void UnopenedPacks::Take(const Json& packs) {
  const auto before = std::exchange(waiting, {});
  for (const Json& pack : packs) {
    if (!pack.is_object()) continue;
    waiting.push_back({.packModelID = std::to_string(ValueOr(pack, "pmid", 0)),
                       .id = std::to_string(ValueOr(pack, "id", int64_t{0}))});
  }
  // What the player's other device has opened isn't offered next.
  const auto isIn = [](const auto& packs, const std::string& id) {
    return std::ranges::find(packs, id, &OpenPackData::Pack::id) != packs.end();
  };
  std::erase_if(OpenPackData::Get().waiting,
                [&](const auto& next) { return isIn(before, next.id) && !isIn(waiting, next.id); });
  changed();
  picture.reset();
  if (waiting.empty()) return;
  const std::string first = waiting.front().packModelID;
  OpenPackData::LookOf(first).Then(this, [this, first](const RWPackModel& look) {
    if (!waiting.empty() && waiting.front().packModelID == first) picture = look.Asset("img");
  });
}
