#include "cards/ownership/OwnershipRequests.h"

#include "cards/ownership/CardSummaryManager.h"

void UpdateOwnership(const Answer<bool>& updated) {
  const auto manager = CardSummaryManager::Instance();
  manager ? manager->UpdateCardSummary(updated) : updated(false);
}

void ProtectionRequest::Succeeded() {
  // Seen at once; what it means for a fusion comes with the update.
  const auto manager = CardSummaryManager::Instance();
  if (RWCardSummary* card = manager ? manager->cardSummary.Find(cmid) : nullptr)
    card->count_protected = std::clamp(card->count_protected + change, 0, std::max(card->Unlocked(), 0));
  UpdateOwnership({});
}
