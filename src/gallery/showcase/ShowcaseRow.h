#pragma once
#include "engine/ui/ListView.h"

// Fills the list on its object with cards: <ListView components="ShowcaseRow" cards="CLOWNFISH, BLUEWHALE"
// .../>
class ShowcaseRow : public Component, public ListSource {
 public:
  void Bind(Binder& bind) override;
  void Start() override;

  int GetNumberOfCells(ListView&) override { return static_cast<int>(codes.size()); }
  float GetCellViewSize(ListView&, int) override { return 270; }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

 private:
  std::vector<std::string> codes;
};
