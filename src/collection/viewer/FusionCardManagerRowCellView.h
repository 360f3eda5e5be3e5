#pragma once
#include "cards/lists/CardManagerRowCellView.h"
#include "cards/views/CardManagerView.h"

// A card of a fusion: an ingredient, with how many of those needed the player has, or what it makes.
class FusionCardManagerRowCellView : public CardManagerRowCellView {
 public:
  Event<const CardModel&> pressed;

  void SetData(const CardModel& card) override;
  void SetData(const CardModel& card, int needed);
  void CardPressed() override { pressed(cardManager->cardModel); }

 private:
  int componentsNeeded = 0;
};
