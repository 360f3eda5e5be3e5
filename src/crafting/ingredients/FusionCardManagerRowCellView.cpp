#include "crafting/ingredients/FusionCardManagerRowCellView.h"

#include "cards/lists/CardOwnershipView.h"
#include "cards/ownership/CardSummaryManager.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<FusionCardManagerRowCellView> registered;
}

void FusionCardManagerRowCellView::SetIngredient(const CardModel& card, const FusionFormulaCardData& ofIt) {
  copies = ofIt;
  SetData(card);
}

void FusionCardManagerRowCellView::SetData(const CardModel& card) {
  CardManagerRowCellView::SetData(card);
  if (ownership && copies.required > 0)
    ownership->ShowIngredient(card, copies.available + copies.protectedCount, copies.required);
}

void FusionCardManagerRowCellView::RefreshCellView() {
  const CardModel& card = cardManager->cardModel;
  if (const auto owned = CardSummaryManager::Instance(); owned && card)
    copies = {.available = owned->UnlockedCountForCardModel(card->id), .required = copies.required};
  CardManagerRowCellView::RefreshCellView();
}
