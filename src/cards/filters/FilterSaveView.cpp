#include "cards/filters/FilterSaveView.h"

#include "app/Localised.h"
#include "cards/filters/FilterSavedCollectionsController.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/TextField.h"
#include "ui/overlay/LoadingView.h"

namespace {
Registered<FilterSaveView> registered;
}

void FilterSaveView::Bind(Binder& bind) {
  bind("filtersContainerPanel", filtersContainerPanel);
  bind("inputField", inputField)("savedButton", savedButton);
  bind.Action("OnValueChanged", &FilterSaveView::OnValueChanged);
  bind.Action("SaveButtonPressed", &FilterSaveView::SaveButtonPressed);
}

void FilterSaveView::Save(const FilterCriteriaDictionary& criteria) {
  RWFilteredCollection fresh;
  for (const auto& [name, criterion] : criteria)
    if (!criterion.IsOfScreen() && !criterion.permanent) fresh.collectionCriteria.push_back(criterion);
  Edit(fresh);
}

void FilterSaveView::Edit(const RWFilteredCollection& existing) {
  filteredCollection = existing;
  before = existing.key.empty() ? Json() : existing.ToNode();
  inputField->SetText(existing.name);
  ShowCriteria(*filtersContainerPanel, existing.collectionCriteria);
  OnValueChanged();
}

void FilterSaveView::OnValueChanged() { savedButton->SetInteractable(!inputField->GetText().empty()); }

void FilterSaveView::SaveButtonPressed() { StartRoutine(Write()); }

Routine FilterSaveView::Write() {
  const DataReference node = RWFilteredCollection::Node();
  // Kept for another try: a second one must not make a second filter.
  if (filteredCollection.key.empty()) filteredCollection.key = node.Push().Key();
  filteredCollection.name = inputField->GetText();
  const LoadingView loading;
  const Answer<bool> written;
  node.Child(filteredCollection.key).Set(filteredCollection.ToNode(), written);
  co_await loading.For(written);
  if (!written.Ready()) node.Child(filteredCollection.key).Set(before);  // or it would be saved later
  if (!written.Ready() || !written.Value())
    co_return CanvasOverlay::ShowErrorMessage(
        Localised::Of("The filter could not be saved. Please try again."));
  saved();
  Close();
}
