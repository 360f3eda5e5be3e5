#pragma once
#include "collection/filters/FilterViewController.h"
#include "ui/popups/SingleSelectPopup.h"

// Chooses among the options of one kind of criterion: rarities, card types, what abilities do.
class FilterPopup : public SingleSelectPopup {
 public:
  void Edit(FilterViewController& panel);

  void OptionPressed(int index) override;
  void UpdateButtonSelectedStatus() override;
  void DoneButtonPressed() override;
  std::vector<int> Selection() const override { return optionsSelectedList; }
  void Bind(Binder& bind) override;

 private:
  Ref<FilterViewController> filterController;
  Ref<Object> resetButton;
  Criteria kind = Criteria::NONE;
  std::vector<int> optionsSelectedList;
  void ResetButtonPressed();
};
