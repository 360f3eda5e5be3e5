#pragma once
#include "cards/lists/CardManagerRowCellView.h"
#include "cards/views/CardManagerView.h"
#include "crafting/formulas/CraftingRequests.h"

// A card of a fusion: an ingredient, with how many of those needed the player has, or what it makes.
class FusionCardManagerRowCellView : public CardManagerRowCellView {
 public:
  Event<const CardModel&> pressed;

  void SetData(const CardModel& card) override;
  void SetIngredient(const CardModel& card, const FusionFormulaCardData& copies);
  void RefreshCellView() override;  // with what the player has now
  void CardPressed() override { pressed(cardManager->cardModel); }

 private:
  FusionFormulaCardData copies;
};
