#include "gallery/FilterListPopup.h"

#include "app/Localised.h"
#include "cards/filters/CriteriaTexts.h"
#include "cards/filters/FilterOptionCellView.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<FilterListPopup> registered;
}

void FilterListPopup::Open() {
  CanvasOverlay::Instance()
      ->Open<FilterListPopup>("Gallery/FilterListPopup")
      .Ask(Localised::Of("Rarity"), {}, {}, {});
}

void FilterListPopup::Bind(Binder& bind) {
  FilterPopup::Bind(bind);
  bind("list", list);
}

void FilterListPopup::Opened() {
  FilterPopup::Opened();
  list->SetSource(*this);
}

int FilterListPopup::GetNumberOfCells(ListView&) {
  return static_cast<int>(OptionsOf(Criteria::RARITY).size());
}

CellView* FilterListPopup::GetCellView(ListView& view, int dataIndex, int) {
  auto& cell = view.TakeCell<FilterOptionCellView>("Filtering/FilterOptionCell");
  cell.SetData(*this, dataIndex, Localised::Of(OptionsOf(Criteria::RARITY)[static_cast<size_t>(dataIndex)]));
  return &cell;
}

void FilterListPopup::UpdateButtonSelectedStatus() {
  FilterPopup::UpdateButtonSelectedStatus();
  list->RefreshActiveCellViews();
}
