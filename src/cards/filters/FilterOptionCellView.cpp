#include "cards/filters/FilterOptionCellView.h"

#include "cards/filters/FilterPopup.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"

namespace {
Registered<FilterOptionCellView> registered;
}

void FilterOptionCellView::Bind(Binder& bind) {
  bind("cellText", cellText)("cellToggle", cellToggle);
  bind.Action("OnValueChanged", [this](Object&) { filterPopup->OptionPressed(index); });
}

void FilterOptionCellView::SetData(FilterPopup& popup, int newIndex, const std::string& text) {
  filterPopup = popup;
  index = newIndex;
  cellText->SetText(text);
  RefreshCellView();
}

void FilterOptionCellView::RefreshCellView() {
  if (filterPopup) cellToggle->SetOnQuietly(std::ranges::count(filterPopup->Selection(), index) > 0);
}
