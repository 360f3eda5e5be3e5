#pragma once
#include "trading/board/PitlaneCell.h"

// Posts of the board as cards side by side, in one row of a list.
class PitlaneCardCellView : public CellView {
 public:
  Event<const RWPitlaneMessage&> pressed;
  void SetMessageData(const std::vector<RWPitlaneMessage>& posts);
  void Bind(Binder& bind) override { bind("cell", tradeRowCellViews); }
  void Awake() override;

 private:
  std::vector<Ref<PitlaneCell>> tradeRowCellViews;
};
