#include "cards/filters/FilterSavedCollectionsController.h"

#include "app/Localised.h"
#include "cards/filters/CriteriaTexts.h"
#include "cards/filters/FilterSaveView.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/widgets/EmptyStateHelper.h"

namespace {
Registered<FilterSavedCollectionsController> registered;
Registered<FilterCollectionCellView> cell;
}  // namespace

void ShowCriteria(Object& row, const std::vector<FilterCriteria>& criteria) {
  row.DestroyChildren();
  for (const FilterCriteria& criterion : criteria) {
    const CriteriaLook look = LookOf(criterion.criteriaEnum);
    Object& chip = Templates::Create("Filtering/FilterButton", row);
    chip.Find("icon")->Get<Image>()->SetSprite(look.icon);
    chip.Find("label")->Get<Localised>()->Show(look.label);
  }
}

void FilterSavedCollectionsController::Bind(Binder& bind) {
  bind("scroller", scroller)("waiting", waitingGameObject)("emptyState", emptyState);
  bind("notLoaded", notLoaded);
}

void FilterSavedCollectionsController::LoadCollections() {
  scroller->SetSource(*this);
  waitingGameObject->SetActive(true);
  notLoaded->HideEmptyState();
  RWFilteredCollection::Node().Read([self = Ref(this)](const DataSnapshot& node) {
    if (!self) return;
    self->waitingGameObject->SetActive(false);
    if (node.error.empty()) {
      self->savedCollectionsList = RWFilteredCollection::FromNode(node.value);
    } else if (self->savedCollectionsList.empty()) {
      self->notLoaded->ShowEmptyState(EmptyStateEnum::NOT_LOADED);
      return self->notLoaded->OfferWayOn("Try again", [self] { self->LoadCollections(); });
    }
    self->ShowList();
  });
}

void FilterSavedCollectionsController::ShowList(bool keepPosition) {
  emptyState->SetActive(savedCollectionsList.empty());
  scroller->ReloadData(keepPosition);
}

CellView* FilterSavedCollectionsController::GetCellView(ListView& list, int dataIndex, int) {
  auto& view = list.TakeCell<FilterCollectionCellView>("Filtering/FilterCollectionCell");
  const RWFilteredCollection& saved = savedCollectionsList[static_cast<size_t>(dataIndex)];
  view.SetData(*this, saved);
  view.key = saved.key;
  return &view;
}

void FilterSavedCollectionsController::ViewSavedCollection(const RWFilteredCollection& saved) {
  if (saved.collectionCriteria.empty()) return;
  chosen(saved.collectionCriteria);
  Close();
}

void FilterSavedCollectionsController::EditCollection(const RWFilteredCollection& saved) {
  auto& view = CanvasOverlay::Instance()->Open<FilterSaveView>("Filtering/FilterSaveView");
  view.Edit(saved);
  view.saved.Add(this, &FilterSavedCollectionsController::LoadCollections);
}

void FilterSavedCollectionsController::DeleteSavedCollection(const RWFilteredCollection& saved) {
  RWFilteredCollection::Node().Child(saved.key).Remove();
  std::erase_if(savedCollectionsList, [&](const auto& one) { return one.key == saved.key; });
  ShowList(true);
}

// --- Cells ---

void FilterCollectionCellView::Bind(Binder& bind) {
  bind("collectionTitleLabel", collectionTitleLabel)("filtersContainerPanel", filtersContainerPanel);
  bind.Action("CellButtonPressed", &FilterCollectionCellView::CellButtonPressed);
  bind.Action("EditButtonPressed", &FilterCollectionCellView::EditButtonPressed);
  bind.Action("DeleteButtonPressed", &FilterCollectionCellView::DeleteButtonPressed);
}

void FilterCollectionCellView::SetData(FilterSavedCollectionsController& list,
                                       const RWFilteredCollection& saved) {
  filterSavedCollectionsController = list;
  filteredCollection = saved;
  collectionTitleLabel->SetText(saved.name);
  ShowCriteria(*filtersContainerPanel, saved.collectionCriteria);
}

void FilterCollectionCellView::CellButtonPressed() {
  filterSavedCollectionsController->ViewSavedCollection(filteredCollection);
}
void FilterCollectionCellView::EditButtonPressed() {
  filterSavedCollectionsController->EditCollection(filteredCollection);
}
void FilterCollectionCellView::DeleteButtonPressed() {
  filterSavedCollectionsController->DeleteSavedCollection(filteredCollection);
}
