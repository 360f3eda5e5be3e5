#include "crafting/ingredients/FusionCardManagerRowCellView.h"

#include "cards/lists/CardOwnershipView.h"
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
