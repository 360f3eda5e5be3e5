#include "collection/ReadyFusions.h"

#include "account/Customer.h"
#include "cards/ownership/CardSummaryManager.h"
#include "services/Services.h"

namespace {

std::vector<std::string> SeenKeys() {
  std::vector<std::string> keys;
  const auto manager = CardSummaryManager::Instance();
  const Customer* customer = Customer::Instance();
  if (!manager || !customer) return keys;
  for (const CardModel& card : DatabaseManager::GetAllFusionCards()) {
    const RWCardSummary* summary = manager->GetCardSummary(card->id);
    if (summary && summary->fusionNeed > 0 && summary->fusionHave == summary->fusionNeed)
      keys.push_back(fmt::format("{}_{}", customer->custId, card->id));
  }
  return keys;
}

}  // namespace

int ReadyFusions::UnseenCount() {
  const Preferences& device = Services::Current().preferences;
  return static_cast<int>(
      std::ranges::count_if(SeenKeys(), [&](const std::string& key) { return !device.Has(key); }));
}

void ReadyFusions::MarkAsSeen() {
  for (const std::string& key : SeenKeys()) Services::Current().preferences.SetInt(key, 1);
}
