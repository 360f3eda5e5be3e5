#pragma once
#include "cards/db/DatabaseManager.h"
#include "cards/filters/FilterViewController.h"
#include "engine/ui/ListView.h"
#include "ui/popups/Popup.h"

class Button;
class TextField;

// Chooses albums, or single collections of them. The selection mixes three kinds of value: an album's
// position, the marker for what the league features, and ids of collections.
class AlbumAndCollectionsFilterPopup : public Popup, public ListSource {
 public:
  void Edit(FilterViewController& panel);
  bool IsSelected(int value) const;
  virtual void CollectionCellPressed(int id);

  int GetNumberOfCells(ListView& list) override;
  float GetCellViewSize(ListView&, int) override { return 104; }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;
  void Awake() override;

 protected:
  CollectionList albumsWithCards;
  std::vector<int> optionsSelectedList;

  void Begin(std::vector<int> selection, bool offersFeatured);
  virtual void FilterOptionButtonPressed(int option);
  virtual void DoneButtonPressed();
  void Setup();
  void ShowSelection();               // after a change that leaves the list as it is
  void ShowCollection(int id) const;  // scrolls to it

 private:
  Ref<FilterViewController> filterController;
  Ref<Object> albums, emptyState;
  Ref<Button> leagueButton, resetButton, doneButton;
  Ref<ListView> scroller;
  Ref<TextField> searchBar;

  CollectionList displayCollectionsList;
  std::vector<std::string> featured;

  void ShowCollections();
  bool Offers(const RWCollection& collection) const;
  void ResetButtonPressed();
};

// One collection to choose.
class CollectionFilterCell : public CellView {
 public:
  void SetData(AlbumAndCollectionsFilterPopup& popup, const Shared<RWCollection>& collection);
  void SetCollectionImage();
  void RefreshCellView() override;
  void Bind(Binder& bind) override;

 private:
  Ref<AlbumAndCollectionsFilterPopup> albumAndCollectionsFilterPopup;
  Shared<RWCollection> collection;
  Ref<Object> collectionImage;
  void CollectionButtonPressed();
};
