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

std::vector<int> FusionCardManagerRowCellView::MissingIn(
    const std::vector<Ref<FusionCardManagerRowCellView>>& cells) {
  std::vector<int> missing;
  for (const auto& cell : cells)
    if (cell->object().ActiveSelf() &&
        cell->copies.available + cell->copies.protectedCount < cell->copies.required)
      missing.push_back(cell->cardManager->cardModel->id);
  return missing;
}

void FusionCardManagerRowCellView::RefreshCellView() {
  const CardModel& card = cardManager->cardModel;
  if (const auto owned = CardSummaryManager::Instance(); owned && card)
    copies = {.available = owned->UnlockedCountForCardModel(card->id), .required = copies.required};
  CardManagerRowCellView::RefreshCellView();
}
