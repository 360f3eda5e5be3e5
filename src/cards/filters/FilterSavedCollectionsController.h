#pragma once
#include "cards/filters/RWFilteredCollection.h"
#include "engine/ui/ListView.h"
#include "ui/popups/Popup.h"

class EmptyStateHelper;
class Text;

// The filters that the player has saved: a tap uses them, and they can be renamed and deleted.
class FilterSavedCollectionsController : public Popup, public ListSource {
 public:
  Event<const std::vector<FilterCriteria>&> chosen;

  void LoadCollections();
  void ViewSavedCollection(const RWFilteredCollection& saved);
  void EditCollection(const RWFilteredCollection& saved);
  void DeleteSavedCollection(const RWFilteredCollection& saved);

  int GetNumberOfCells(ListView&) override { return static_cast<int>(savedCollectionsList.size()); }
  float GetCellViewSize(ListView&, int) override { return 260; }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;

 private:
  Ref<ListView> scroller;
  Ref<Object> waitingGameObject, emptyState;
  Ref<EmptyStateHelper> notLoaded;
  std::vector<RWFilteredCollection> savedCollectionsList;
  void ShowList(bool keepPosition = false);
};

class FilterCollectionCellView : public CellView {
 public:
  void SetData(FilterSavedCollectionsController& list, const RWFilteredCollection& saved);
  void Bind(Binder& bind) override;

 private:
  Ref<FilterSavedCollectionsController> filterSavedCollectionsController;
  RWFilteredCollection filteredCollection;
  Ref<Text> collectionTitleLabel;
  Ref<Object> filtersContainerPanel;
  void CellButtonPressed();
  void EditButtonPressed();
  void DeleteButtonPressed();
};

// Fills a row with one small sign for each criterion.
void ShowCriteria(Object& row, const std::vector<FilterCriteria>& criteria);
