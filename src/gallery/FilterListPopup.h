#pragma once
#include "cards/filters/FilterPopup.h"
#include "engine/ui/ListView.h"

// The choice of rarities as a list that scrolls.
class FilterListPopup : public FilterPopup, public ListSource {
 public:
  static void Open();

  int GetNumberOfCells(ListView&) override;
  float GetCellViewSize(ListView&, int) override { return 116; }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;
  void UpdateButtonSelectedStatus() override;
  void Bind(Binder& bind) override;
  void Opened() override;

 private:
  Ref<ListView> list;
};
