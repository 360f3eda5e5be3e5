#pragma once
#include "cards/lists/CardManagerRowCellView.h"

class CraftingBuildView;
class Text;

// A card of the crafting builder's list: how many copies there are, and how many are chosen. Each tap chooses
// one more. A protected card has to be let go for this craft first.
class CraftingCardManagerRowCellView : public CardManagerRowCellView {
 public:
  void SetData(const CardModel& card) override;
  void CardPressed() override;
  void ClosePopups();

  void Bind(Binder& bind) override;

 private:
  Ref<Object> addRemoveCardsPanel, cardPopup, protectedCardPopup;
  Ref<Text> availableLabel, countLabel, cardPopupText;

  CraftingBuildView& Builder() const;
  void PlusButtonPressed();
  void MinusButtonPressed();
  void ReleaseCardButtonPressed();
  void ShowPopup(Object& popup);
};
