#pragma once
#include "cards/lists/CardManagerRowCellView.h"

// A card of a fusion: an ingredient, with how many of those needed the player has, or what it makes.
class FusionCardManagerRowCellView : public CardManagerRowCellView {
 public:
  void SetData(const CardModel& card) override;
  void SetData(const CardModel& card, int needed);

 private:
  int componentsNeeded = 0;
};
