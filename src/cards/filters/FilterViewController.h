#pragma once
#include "cards/filters/FilteredList.h"
#include "ui/navigation/BluePrintSlideViewController.h"

class Button;
class FilterOption;
class Localised;

// The panel in which the player filters and sorts a list. Every choice is the list's own at once; the list is
// shown anew when the panel closes.
//
//   FilterViewController::Open(*this);  // `this` is a component and a FilteredList
class FilterViewController : public BluePrintSlideViewController {
 public:
  template <class Screen>
  static FilterViewController& Open(Screen& screen) {
    return Open(screen, screen);
  }
  // Null once the screen is gone.
  FilteredList* List() const { return screen ? list : nullptr; }

  Criteria currentCriteria = Criteria::NONE;  // that the next choice is about
  void OptionPressed(const FilterOption& option);
  void SortPressed(FilteredList::SortCondition sort);
  // Replaces the current kind's criterion, in the player's own cards or by the options chosen.
  void CreateFilterCriteria(std::vector<int> values = {});
  void RemoveFilter();
  void Choose(std::vector<int> values);    // the options of a popup; none removes the criterion
  void SetRange(std::vector<int> values);  // beside whatever else is chosen
  std::vector<int> CurrentValues() const;

  void Bind(Binder& bind) override;
  void Update() override;
  void BackPressed() override { ApplyButtonPressed(); }

 private:
  Ref<Object> clearAllButton, sortLabel;
  Ref<Localised> titleLabel;
  Ref<Button> saveButton;
  Ref<const Component> screen;
  FilteredList* list = nullptr;
  bool filtersChanged = false;

  static FilterViewController& Open(const Component& screen, FilteredList& list);
  void Setup();
  void Changed();
  void ShowFilterPopup();
  void ApplyButtonPressed();
  void ClearAllFiltersButtonPressed();
  void SavePressed();
  void SavedFiltersPressed();
};
