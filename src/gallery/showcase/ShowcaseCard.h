#pragma once
#include "cards/views/CardManagerView.h"
#include "engine/ui/CellPool.h"

// A card in a row: a tap opens it, and it can be carried away.
class ShowcaseCard : public CellView {
 public:
  Ref<CardManagerView> view;

  void Show(const CardModel& card);
  void Bind(Binder& bind) override;

 private:
  void CardPressed();
};
