#include "crafting/CraftingRequests.h"

#include "cards/ownership/CardSummaryManager.h"

void ProtectionRequest::Succeeded() {
  // Until the next update of the ownership table says the same.
  const auto manager = CardSummaryManager::Instance();
  if (RWCardSummary* card = manager ? manager->cardSummary.Find(cmid) : nullptr)
    card->count_protected = std::clamp(card->count_protected + change, 0, std::max(card->Unlocked(), 0));
}
