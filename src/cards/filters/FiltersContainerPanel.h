#pragma once
#include "cards/filters/FilteredList.h"
#include "engine/core/Object.h"

// The strip of chips above a list: what it is narrowed by, each to be taken away with a tap. It is gone while
// there are none.
//
//   <Template src="Filtering/FiltersContainerPanel" id="filtersContainerPanel"/>
//
//   filtersContainerPanel->Show(*this);  // after each change; `this` is a component and a FilteredList
class FiltersContainerPanel : public Component {
 public:
  template <class Screen>
  void Show(Screen& screen) {
    owner = screen;
    Show(static_cast<FilteredList&>(screen));
  }
  // For lists of other things: a text, and what taking it away does. They set `clearAll`, too.
  void AddTab(const std::string& title, std::function<void()> remove);
  void ClearAllTabs();
  std::function<void()> clearAll;

  void Bind(Binder& bind) override;

 private:
  Ref<Object> scrollViewContainer;
  Ref<const Component> owner;

  void Show(FilteredList& list);
  void AddCriterion(FilteredList& list, const FilterCriteria& criterion);
  void AddTab(const char* label, FilteredList& list, std::function<void(FilteredList&)> remove);
  void ClearAllPressed();
};

// One chip.
class CollectionFilterTab : public Component {
 public:
  std::function<void()> remove;
  void Bind(Binder& bind) override;

 private:
  void RemoveFilterButtonPressed();
};
