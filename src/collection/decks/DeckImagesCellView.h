#pragma once
#include "collection/decks/DeckSaveController.h"

// Sleeves side by side in one row of a list.
class DeckImagesCellView : public CellView {
 public:
  // Their pictures; `chosen`: the one that is marked, if it is among them.
  void SetData(const std::vector<std::string>& row, const std::string& chosen,
               const std::function<void(const std::string&)>& pressed);
  void LoadDeckImage();
  void Bind(Binder& bind) override { bind("cell", rowCellViews); }

 private:
  std::vector<Ref<DeckImageCellView>> rowCellViews;
};
