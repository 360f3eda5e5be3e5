#include "cards/views/CurrencyCardCellView.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<CurrencyCardCellView> registered;
}

void CurrencyCardCellView::Bind(Binder& bind) { bind("currencyCard", rowCellViews); }

void CurrencyCardCellView::SetData(const std::vector<TQCurrencyCardOld>& data) {
  for (size_t i = 0; i < rowCellViews.size(); ++i) {
    rowCellViews[i]->SetData(i < data.size() ? std::optional(data[i]) : std::nullopt);
    rowCellViews[i]->object().SetActive(i < data.size());  // the others close up in the middle
  }
}

Routine CurrencyCardCellView::LoadThemeImage() {
  for (size_t i = 0; i < rowCellViews.size() && active; ++i) {
    rowCellViews[i]->SetCurrencyCardImageForTheme();
    co_await NextFrame();
  }
}
