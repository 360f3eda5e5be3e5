#include "cards/filters/SortingView.h"

#include "app/Localised.h"
#include "cards/filters/FilterOption.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {

Registered<SortingView> registered;

using enum FilteredList::SortCondition;
constexpr std::pair<FilteredList::SortCondition, const char*> orders[] = {
    {RECEIVED, "Received"}, {RARITY, "Rarity"}, {COST, "Energy"}, {POWER, "Power"}, {NUMBEROWNED, "Copies"}};

}  // namespace

void SortingView::Bind(Binder& bind) { bind("option", options); }

void SortingView::Awake() {
  for (size_t i = 0; i < options.size(); ++i) {
    options[i]->object().Find("label")->Get<Text>()->SetText(Localised::Of(orders[i].second));
    options[i]->clicked.Add(this, [this, i] { TogglePressed(orders[i].first); });
  }
  Setup();
}

void SortingView::Setup() {
  for (size_t i = 0; i < options.size(); ++i) {
    const bool on = orders[i].first == currentSortingCondition;
    ShowOptionState(options[i]->object(), on,
                    !on         ? "Filtering/sortMenuCircle"
                    : ascending ? "Filtering/filterUpArrow"
                                : "Filtering/filterDownArrow");
  }
}

void SortingView::TogglePressed(FilteredList::SortCondition sort) {
  if (currentSortingCondition != sort) {
    currentSortingCondition = sort;
    ascending = false;
  } else if (ascending) {
    currentSortingCondition = ID;
  } else {
    ascending = true;
  }
  Setup();
  changed();
}
