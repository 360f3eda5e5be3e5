#include "crafting/CraftingActiveGridController.h"

#include "cards/lists/DeckSelectedCardCell.h"
#include "cards/views/CardViewer.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<CraftingActiveGridController> registered;
}

void CraftingActiveGridController::Bind(Binder& bind) { bind("cell", cells); }

void CraftingActiveGridController::Start() {
  for (size_t i = 0; i < cells.size(); ++i) {
    cells[i]->index = static_cast<int>(i);
    cells[i]->pressed.Add(
        this, [this](int index) { CardViewer::Open(cellData, cellData[static_cast<size_t>(index)]); });
  }
}

void CraftingActiveGridController::SortCards(const std::vector<int>& cmids) {
  cellData.clear();
  for (const int id : cmids)
    if (const CardModel card = DatabaseManager::GetCardModel(id)) cellData.push_back(card);
  for (size_t i = 0; i < cells.size(); ++i) cells[i]->Show(i < cellData.size() ? cellData[i] : nullptr);
}
