#include "crafting/CraftingLockView.h"

#include "account/Customer.h"
#include "app/LoadingBar.h"
#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "cards/ownership/CardSummaryManager.h"
#include "crafting/formulas/CraftingRequests.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {

Registered<CraftingLockView> registered;
Registered<CraftingLockIcon> icon;

int Duplicates() {
  const auto owned = CardSummaryManager::Instance();
  return owned ? owned->GetDuplicateCount(CraftingLockView::RequiredDuplicates()) : 0;
}

}  // namespace

int CraftingLockView::RequiredDuplicates() {
  return RemoteConfigVariablesManager::GetIntVariable("requiredCraftingDuplicates");
}

bool CraftingLockView::IsOpen() {
  Customer* player = Customer::Instance();
  return Duplicates() >= RequiredDuplicates() || (player && player->Get<CraftingSlots>().HasJob());
}

void CraftingLockView::Bind(Binder& bind) { bind("progressBar", progressBar)("unlockLabel", unlockLabel); }

void CraftingLockView::Initialise() {
  const int progress = Duplicates(), required = RequiredDuplicates();
  object().SetActive(true);
  unlockLabel->SetText(Localised::Of("To unlock crafting you need [NUMBER]", required));
  progressBar->UpdateLoadingBar(static_cast<float>(progress) / static_cast<float>(std::max(required, 1)),
                                Localised::Of("[NUMBER] of [NUMBER] duplicates", progress, required));
}

void CraftingLockIcon::Bind(Binder& bind) { bind("lock", lock); }

void CraftingLockIcon::OnEnable() { lock->SetActive(!CraftingLockView::IsOpen()); }
