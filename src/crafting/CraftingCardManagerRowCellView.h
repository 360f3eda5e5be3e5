#pragma once
#include "cards/lists/ChoosingCardCell.h"

class CraftingBuildView;

// A card of the crafting builder's list. A protected one has to be let go for this craft first.
class CraftingCardManagerRowCellView : public ChoosingCardCell {
 public:
  void SetData(const CardModel& card) override;

  void Bind(Binder& bind) override;

 private:
  Ref<Text> availableLabel;

  CraftingBuildView& Builder() const;
  int Chosen() const override;
  bool IsKeptBack() const override;
  void PlusButtonPressed() override;
  void MinusButtonPressed() override;
  void ReleaseCardButtonPressed() override;
};
