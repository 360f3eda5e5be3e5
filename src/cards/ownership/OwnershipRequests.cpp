#include "cards/ownership/OwnershipRequests.h"

#include "cards/ownership/CardSummaryManager.h"

void UpdateOwnership(const Answer<bool>& updated) {
  const auto manager = CardSummaryManager::Instance();
  manager ? manager->UpdateCardSummary(updated) : updated(false);
}

void ProtectionRequest::Succeeded() {
  // Until the next update of the ownership table says the same.
  const auto manager = CardSummaryManager::Instance();
  if (RWCardSummary* card = manager ? manager->cardSummary.Find(cmid) : nullptr)
    card->count_protected = std::clamp(card->count_protected + change, 0, std::max(card->Unlocked(), 0));
}
