#include "collection/decks/DeckImagesCellView.h"

#include "engine/ui/ComponentTypes.h"

namespace {
Registered<DeckImagesCellView> registered;
}

void DeckImagesCellView::SetData(const std::vector<std::string>& row, const std::string& chosen,
                                 const std::function<void(const std::string&)>& pressed) {
  for (size_t i = 0; i < rowCellViews.size(); ++i) {
    rowCellViews[i]->object().SetActive(i < row.size());
    if (i >= row.size()) continue;
    rowCellViews[i]->SetData(row[i], row[i] == chosen, [pressed, picture = row[i]] { pressed(picture); });
  }
}

void DeckImagesCellView::LoadDeckImage() {
  for (const auto& cell : rowCellViews)
    if (cell->object().ActiveSelf()) cell->LoadDeckImage();
}
