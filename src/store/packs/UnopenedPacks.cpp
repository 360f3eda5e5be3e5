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
  bind.Action("OpenPacksPressed", std::function([this](Object&) { OpenPackData::Open(next); }));
}

void UnopenedPacks::Start() {
  const Customer* customer = Customer::Instance();
  if (!customer || customer->custId.empty()) return;
  Services::Current()
      .database.Reference("pack/" + customer->custId)
      .On(DataEvent::Value, this, [this](const DataSnapshot& packs) { Show(packs.value); });
}

void UnopenedPacks::Show(const Json& packs) {
  next = {};
  for (const Json& pack : packs) {
    if (!pack.is_object()) continue;
    const std::string model = std::to_string(ValueOr(pack, "pmid", 0));
    if (next.ids.empty()) next.packModelID = model;
    if (model == next.packModelID) next.ids.push_back(std::to_string(ValueOr(pack, "id", int64_t{0})));
  }
  pile->SetActive(!next.ids.empty());
  countLabel->SetText(std::to_string(packs.size()));
}
