#include "cards/filters/FiltersContainerPanel.h"

#include "app/Localised.h"
#include "cards/filters/CriteriaTexts.h"
#include "cards/filters/FilterHelper.h"
#include "engine/core/Binder.h"
#include "engine/data/Unicode.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"

namespace {
Registered<FiltersContainerPanel> panel;
Registered<CollectionFilterTab> tab;
constexpr size_t clearAllChip = 1;  // the first in the strip belongs to the layout
}  // namespace

void FiltersContainerPanel::Bind(Binder& bind) {
  bind("scrollViewContainer", scrollViewContainer);
  bind.Action("ClearAllPressed", &FiltersContainerPanel::ClearAllPressed);
}

void FiltersContainerPanel::ClearAllTabs() {
  for (size_t i = clearAllChip; i < scrollViewContainer->ChildCount(); ++i)
    scrollViewContainer->Child(i).Destroy();
  object().SetActive(false);
}

void FiltersContainerPanel::AddTab(const std::string& title, std::function<void()> remove) {
  auto& chip = Templates::Create<CollectionFilterTab>("Filtering/CollectionFilterTab", *scrollViewContainer);
  chip.object().Find("label")->Get<Text>()->SetText(title);
  chip.remove = std::move(remove);
  object().SetActive(true);
}

void FiltersContainerPanel::AddTab(const char* label, FilteredList& list,
                                   std::function<void(FilteredList&)> remove) {
  AddTab(ToUpper(Localised::Of(label)), [alive = owner, &list, remove = std::move(remove)] {
    if (!alive) return;
    remove(list);
    list.FiltersChanged();
  });
}

void FiltersContainerPanel::ClearAllPressed() {
  if (clearAll) clearAll();
}

void FiltersContainerPanel::Show(FilteredList& list) {
  ClearAllTabs();
  clearAll = [alive = owner, &list] {
    if (!alive) return;
    list.ClearFilters();
    list.FiltersChanged();
  };
  for (const auto& [name, criterion] : list.filterCriteraDictionary) AddCriterion(list, criterion);
  if (list.currentSortingCondition != FilteredList::SortCondition::ID)
    AddTab(LookOf(list.currentSortingCondition).chip, list,
           [](FilteredList& sorted) { sorted.currentSortingCondition = FilteredList::SortCondition::ID; });
}

void FiltersContainerPanel::AddCriterion(FilteredList& list, const FilterCriteria& criterion) {
  const Criteria kind = criterion.criteriaEnum;
  if (criterion.permanent || criterion.IsOfScreen()) return;
  // A choice of albums and the league's marker are one criterion with two chips.
  const auto takeAway = [kind](bool league) {
    return [kind, league](FilteredList& narrowed) {
      FilterCriteria* albums = narrowed.filterCriteraDictionary.Find(NameOf(kind));
      if (albums)
        std::erase_if(albums->values,
                      [=](int value) { return (value == FilterHelper::featuredMarker) == league; });
    };
  };
  const bool league =
      kind == Criteria::CATEGORY &&
      std::ranges::find(criterion.values, FilterHelper::featuredMarker) != criterion.values.end();
  if (league && criterion.values.size() > 1) {
    AddTab("League", list, takeAway(true));
    AddTab("ALBUM", list, takeAway(false));
    return;
  }
  AddTab(league ? "League" : LookOf(kind).label, list,
         [kind](FilteredList& narrowed) { narrowed.filterCriteraDictionary.erase(NameOf(kind)); });
}

void CollectionFilterTab::Bind(Binder& bind) {
  bind.Action("RemoveFilterButtonPressed", &CollectionFilterTab::RemoveFilterButtonPressed);
}

void CollectionFilterTab::RemoveFilterButtonPressed() {
  object().Destroy();
  if (const auto call = std::move(remove)) call();
}
