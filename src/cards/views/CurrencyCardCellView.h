#pragma once
#include "cards/views/CurrencyCardManager.h"
#include "engine/ui/ListView.h"

// A row of currency cards in a list.
class CurrencyCardCellView : public CellView {
 public:
  std::vector<Ref<CurrencyCardManager>> rowCellViews;

  virtual void SetData(const std::vector<TQCurrencyCardOld>& data);
  virtual Routine LoadThemeImage();

  void Bind(Binder& bind) override;
};
