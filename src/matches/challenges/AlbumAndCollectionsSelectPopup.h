#pragma once
#include "cards/filters/AlbumAndCollectionsFilterPopup.h"
#include "matches/challenges/CustomRulesSlideViewController.h"

// Chooses the one album or collection that a slot of the custom rules features.
class AlbumAndCollectionsSelectPopup : public AlbumAndCollectionsFilterPopup {
 public:
  static void Open(CustomRulesSlideViewController& panel, size_t slot);

  void CollectionCellPressed(int id) override;

 private:
  Ref<CustomRulesSlideViewController> customRulesSlideViewController;
  size_t slot = 0;

  void Choose(int value);
  void FilterOptionButtonPressed(int option) override;
  void DoneButtonPressed() override;
};
