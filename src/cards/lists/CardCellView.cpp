#include "cards/lists/CardCellView.h"

#include "cards/lists/CardCollectionViewController.h"
#include "cards/lists/CardManagerRowCellView.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"

namespace {
Registered<CardCellView> registered;
}

void CardCellView::SetUp(CardCollectionViewController& screen, const std::string& cellTemplate,
                         size_t count) {
  ccvc = screen;
  if (rowCellViews.size() == count) return;
  while (rowCellViews.size() > count) {
    rowCellViews.back()->object().Destroy();
    rowCellViews.pop_back();
  }
  while (rowCellViews.size() < count) {
    auto& cell = Templates::Create<CardManagerRowCellView>(cellTemplate, object());
    cell.ccvc = screen;
    cell.zoomView = screen.zoomView;
    rowCellViews.emplace_back(cell);
  }
  Arrange(count);
}

void CardCellView::Arrange(size_t shown) {
  const auto share = 1 / static_cast<float>(rowCellViews.size());
  float left = centred ? (1 - static_cast<float>(shown) * share) / 2 : 0;
  for (const auto& cell : rowCellViews) {
    cell->object().rect.SetAnchors({left, 0}, {left + share, 1});
    cell->object().rect.SetOffsets({}, {});
    left += share;
  }
}

void CardCellView::SetData(const CardList& cards) {
  if (centred) Arrange(cards.size());
  for (size_t i = 0; i < rowCellViews.size(); ++i)
    rowCellViews[i]->SetData(i < cards.size() ? cards[i] : nullptr);
}

Routine CardCellView::LoadCardModels() {
  for (size_t i = 0; i < rowCellViews.size(); ++i) {
    rowCellViews[i]->LoadCardModel();
    co_await NextFrame();
  }
}

void CardCellView::RefreshCellView() {
  for (const auto& cell : rowCellViews) cell->RefreshCellView();
}
