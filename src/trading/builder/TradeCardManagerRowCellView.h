#pragma once
#include "cards/lists/ChoosingCardCell.h"

class TradeBuildingScene;

// A card of the trade builder's list, with how many both players have.
class TradeCardManagerRowCellView : public ChoosingCardCell {
 public:
  void SetData(const CardModel& card) override;
  void Bind(Binder& bind) override;

 private:
  Ref<Text> progressBarText, otherUserCount, protectedCardPopupText;
  Ref<Object> protectedShade, releaseButton;

  TradeBuildingScene& Builder() const;
  int Card() const;
  int Chosen() const override;
  bool IsKeptBack() const override;
  void PlusButtonPressed() override;
  void MinusButtonPressed() override;
  void ReleaseCardButtonPressed() override;
};
