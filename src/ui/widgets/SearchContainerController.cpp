#include "ui/widgets/SearchContainerController.h"

#include "engine/core/Binder.h"
#include "engine/data/Unicode.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace {
Registered<SearchContainerController> registered;
}

void SearchContainerController::Bind(Binder& bind) {
  bind("searchBar", searchBar)("clearButton", clearButton);
  bind("badge", badge)("badgeLabel", badgeLabel);
  bind.Action("TextChanged", &SearchContainerController::TextChanged);
  bind.Action("ClearPressed", &SearchContainerController::Clear);
  bind.Action("FilterPressed", &SearchContainerController::FilterPressed);
}

void SearchContainerController::Clear() { searchBar->Clear(); }

bool SearchContainerController::Fits(const std::string& name) const {
  return SearchKey(name).find(SearchKey(Trimmed(searchBar->GetText()))) != std::string::npos;
}

void SearchContainerController::TextChanged() {
  const bool empty = searchBar->GetText().empty();
  clearButton->SetActive(!empty);
  typing.Cancel();
  typing = After(empty ? 0 : 0.3, [this] { searched(searchBar->GetText()); });
}

void SearchContainerController::Update() {
  const int now = GetCountOfFilters ? GetCountOfFilters() : 0;
  if (now == count) return;
  count = now;
  badge->SetActive(count > 0);
  badgeLabel->SetText(std::to_string(count));
}
