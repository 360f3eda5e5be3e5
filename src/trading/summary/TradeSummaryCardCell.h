#pragma once
#include "cards/lists/CardManagerRowCellView.h"

class Text;

// A card of an offer, and how many of it both sides have.
class TradeSummaryCardCell : public CardManagerRowCellView {
 public:
  void Show(const CardModel& card, int theirCopies);  // -1: nobody knows
  void CardPressed() override {}
  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  Ref<Text> youOwnLabel, theyOwnLabel;
  void ShowOwned();
};
