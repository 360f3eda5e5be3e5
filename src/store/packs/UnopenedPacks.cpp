#include "store/packs/UnopenedPacks.h"

#include "account/Customer.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "services/Services.h"

namespace {
Registered<UnopenedPacks> registered;
}

void UnopenedPacks::Bind(Binder& bind) {
  bind("pile", pile)("packCount", countLabel);
  bind.Action("OpenPacksPressed", std::function([this](Object&) { OpenPackData::Open(waiting); }));
}

void UnopenedPacks::Start() {
  const Customer* customer = Customer::Instance();
  if (!customer || customer->custId.empty()) return;
  Services::Current()
      .database.Reference("pack/" + customer->custId)
      .On(DataEvent::Value, this, [this](const DataSnapshot& packs) { Show(packs.value); });
}

void UnopenedPacks::Show(const Json& packs) {
  waiting.clear();
  for (const Json& pack : packs) {
    if (!pack.is_object()) continue;
    waiting.push_back({.packModelID = std::to_string(ValueOr(pack, "pmid", 0)),
                       .id = std::to_string(ValueOr(pack, "id", int64_t{0}))});
  }
  pile->SetActive(!waiting.empty());
  countLabel->SetText(std::to_string(waiting.size()));
}
