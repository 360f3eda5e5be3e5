#pragma once
#include "cards/filters/FilteredList.h"
#include "engine/core/Component.h"

// A row of the filter panel. One that names an `opposite` goes round three states when it is pressed: the
// kind, its opposite, off. Any other opens the kind's choices.
//
//   <Template src="Filtering/FilterOption" kind="FAVOURITES" opposite="NO_FAVOURITES"/>
class FilterOption : public Component {
 public:
  Criteria kind = Criteria::NONE, opposite = Criteria::NONE;

  void Show(const FilteredList& list);
  void Bind(Binder& bind) override;

 private:
  void Pressed();
};

// A row that puts the list in an order; pressed again it turns round, then back to none.
class SortOption : public Component {
 public:
  FilteredList::SortCondition sort = FilteredList::SortCondition::ID;
  static bool StartsAscending(FilteredList::SortCondition sort) {
    return sort == FilteredList::SortCondition::NAME;
  }

  void Show(const FilteredList& list);
  void Bind(Binder& bind) override;

 private:
  void Pressed();
};

// The looks of a row of choices: its frame, its text, and the mark in its circle.
void ShowOptionState(const Object& row, bool on, const std::string& mark);
