#include "cards/decks/DeckCardSlotsViewController.h"

#include "cards/decks/DeckSlotCardCell.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"

namespace {
Registered<DeckCardSlotsViewController> registered;

constexpr float cardAspect = 1000.0f / 650;

struct Grid {
  size_t columns = 1;
  float cellWidth = 0;
};

// With the largest cells that all fit.
Grid GridFor(Vec2 area, size_t count) {
  Grid best;
  for (size_t columns = 1; columns <= count; ++columns) {
    const auto rows = static_cast<float>((count + columns - 1) / columns);
    const float width = std::min(area.x / static_cast<float>(columns), area.y / rows / cardAspect);
    if (width > best.cellWidth) best = {columns, width};
  }
  return best;
}
}  // namespace

void DeckCardSlotsViewController::Bind(Binder& bind) { bind.Value("editable", inEditMode); }

void DeckCardSlotsViewController::UpdateViewWithDeck(const DeckSlots& deck) {
  const bool rearrange = deckSlotsCardsList.size() != deck.Size();
  while (deckSlotsCardsList.size() < deck.Size()) AddCell();
  for (; deckSlotsCardsList.size() > deck.Size(); deckSlotsCardsList.pop_back())
    deckSlotsCardsList.back()->object().Destroy();
  for (const auto& cell : deckSlotsCardsList)
    cell->SetData(deck.At(cell->index), deck.Selected() == cell->index);
  if (rearrange) Arrange();
}

void DeckCardSlotsViewController::AddCell() {
  auto& cell = Templates::Create<DeckSlotCardCell>("DeckBuilding/DeckSlotCard", object());
  cell.index = static_cast<int>(deckSlotsCardsList.size());
  cell.SetInEditMode(inEditMode);
  cell.pressed.Add(this, [this](int slot) { slotPressed(slot); });
  cell.dropped.Add(this, [this](int slot, const CardModel& card) { cardDropped(slot, card); });
  deckSlotsCardsList.push_back(cell);
}

void DeckCardSlotsViewController::Arrange() {
  if (deckSlotsCardsList.empty()) return;
  const Vec2 area = object().rect.Size();
  const Grid grid = GridFor(area, deckSlotsCardsList.size());
  const size_t rows = (deckSlotsCardsList.size() + grid.columns - 1) / grid.columns;
  const Vec2 cell{grid.cellWidth, grid.cellWidth * cardAspect};
  const Vec2 start{-cell.x * static_cast<float>(grid.columns - 1) / 2,
                   cell.y * static_cast<float>(rows - 1) / 2};
  for (size_t i = 0; i < deckSlotsCardsList.size(); ++i) {
    RectTransform& rect = deckSlotsCardsList[i]->object().rect;
    rect.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    rect.SetSize(cell);
    rect.SetAnchoredPosition({start.x + cell.x * static_cast<float>(i % grid.columns),
                              start.y - cell.y * static_cast<float>(i / grid.columns)});
  }
}
