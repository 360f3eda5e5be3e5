#pragma once
#include "engine/ui/ListView.h"
#include "gallery/showcase/ShowcaseCard.h"

// Fills the list on its object with an album's cards: <ListView components="ShowcaseRow" album="SEA" .../>
class ShowcaseRow : public Component, public ListSource {
 public:
  void Bind(Binder& bind) override { bind.Value("album", album); }
  void Start() override;

  int GetNumberOfCells(ListView&) override { return static_cast<int>(cards.size()); }
  float GetCellViewSize(ListView&, int) override { return 270; }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

 private:
  std::string album;
  std::vector<ShownCard> cards;
};
