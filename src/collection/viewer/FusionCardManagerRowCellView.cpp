#include "collection/viewer/FusionCardManagerRowCellView.h"

#include "cards/lists/CardOwnershipView.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<FusionCardManagerRowCellView> registered;
}

void FusionCardManagerRowCellView::SetData(const CardModel& card, int needed) {
  componentsNeeded = needed;
  SetData(card);
}

void FusionCardManagerRowCellView::SetData(const CardModel& card) {
  CardManagerRowCellView::SetData(card);
  if (ownership && componentsNeeded > 0) ownership->ShowIngredient(card, componentsNeeded);
}
