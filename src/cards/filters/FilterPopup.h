#pragma once
#include "cards/filters/FilterViewController.h"
#include "ui/popups/SingleSelectPopup.h"

// Chooses any of a few options: rarities, card types, what abilities do, or whatever else a list is narrowed
// by.
class FilterPopup : public SingleSelectPopup {
 public:
  using Answer = std::function<void(const std::vector<int>& chosen)>;  // places in the list of options
  void Ask(const std::string& title, const std::vector<std::string>& labels, std::vector<int> selected,
           Answer answer);
  void Edit(FilterViewController& panel);

  void OptionPressed(int index) override;
  void UpdateButtonSelectedStatus() override;
  void DoneButtonPressed() override;
  std::vector<int> Selection() const override { return optionsSelectedList; }
  void Bind(Binder& bind) override;

 private:
  Answer done;
  Ref<Object> resetButton;
  Criteria kind = Criteria::NONE;
  std::vector<int> optionsSelectedList;
  void ResetButtonPressed();
};
