#pragma once
#include "cards/filters/FilteredList.h"

class Button;

// The five most used orders of cards, in little room. Pressed again a row turns round, then back to none.
class SortingView : public Component {
 public:
  FilteredList::SortCondition currentSortingCondition = FilteredList::SortCondition::ID;
  bool ascending = false;
  Event<> changed;

  void Setup();
  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  std::vector<Ref<Button>> options;
  void TogglePressed(FilteredList::SortCondition sort);
};
