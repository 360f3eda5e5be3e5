#include "cards/filters/FilterViewController.h"

#include "app/Localised.h"
#include "cards/filters/AlbumAndCollectionsFilterPopup.h"
#include "cards/filters/FilterOption.h"
#include "cards/filters/FilterPopup.h"
#include "cards/filters/FilterSaveView.h"
#include "cards/filters/FilterSavedCollectionsController.h"
#include "cards/filters/PowerEnergyFilterPopup.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<FilterViewController> registered;

bool ChoosesAlbums(Criteria kind) {
  return IsOneOf(kind, Criteria::CATEGORY, Criteria::COLLECTION, Criteria::ALBUM_AND_COLLECTIONS);
}
}  // namespace

void FilterViewController::Bind(Binder& bind) {
  BluePrintSlideViewController::Bind(bind);
  bind("clearAllButton", clearAllButton)("saveButton", saveButton);
  bind("titleLabel", titleLabel)("sortLabel", sortLabel);
  bind.Action("ApplyButtonPressed", &FilterViewController::ApplyButtonPressed);
  bind.Action("ClearAllFiltersButtonPressed", &FilterViewController::ClearAllFiltersButtonPressed);
  bind.Action("SavePressed", &FilterViewController::SavePressed);
  bind.Action("SavedFiltersPressed", &FilterViewController::SavedFiltersPressed);
}

FilterViewController& FilterViewController::Open(const Component& screen, FilteredList& list) {
  auto& panel = CanvasOverlay::Instance()->Open<FilterViewController>("Filtering/FilterView");
  panel.screen = screen;
  panel.list = &list;
  panel.Setup();
  panel.SlideView();
  return panel;
}

void FilterViewController::Update() {
  if (!List()) DestroySlideView();
}

void FilterViewController::Setup() {
  clearAllButton->SetActive(list->HasAnythingToClear());
  saveButton->SetInteractable(list->FiltersEnabled());
  for (FilterOption* option : object().GetAllInChildren<FilterOption>()) {
    option->Show(*list);
    option->object().SetActive(list->CanFilterBy(option->kind));
  }
  bool hasOrders = false;
  for (SortOption* option : object().GetAllInChildren<SortOption>()) {
    option->Show(*list);
    option->object().SetActive(list->CanSortBy(option->sort));
    hasOrders |= list->CanSortBy(option->sort);
  }
  titleLabel->Show(hasOrders ? "Filter and sort" : "Filters");
  sortLabel->SetActive(hasOrders);
}

void FilterViewController::Changed() {
  filtersChanged = true;
  Setup();
}

// --- Choices ---

void FilterViewController::OptionPressed(const FilterOption& option) {
  if (!List()) return;
  if (option.opposite == Criteria::NONE) {
    const bool crafts = list->forCrafting && option.kind == Criteria::CARDTYPE;
    currentCriteria = crafts ? Criteria::CARDTYPECRAFTING : option.kind;
    return ShowFilterPopup();
  }
  const bool on = list->filterCriteraDictionary.erase(NameOf(option.kind)) > 0;
  const bool off = list->filterCriteraDictionary.erase(NameOf(option.opposite)) > 0;
  if (off) return Changed();
  currentCriteria = on ? option.opposite : option.kind;
  CreateFilterCriteria(list->CardIdsFor(currentCriteria));
}

void FilterViewController::SortPressed(FilteredList::SortCondition sort) {
  if (!List()) return;
  const bool first = SortOption::StartsAscending(sort);
  if (list->currentSortingCondition != sort) {
    list->currentSortingCondition = sort;
    list->ascending = first;
  } else if (list->ascending == first) {
    list->ascending = !first;
  } else {
    list->currentSortingCondition = FilteredList::SortCondition::ID;
  }
  Changed();
}

void FilterViewController::CreateFilterCriteria(std::vector<int> values) {
  if (!List()) return;
  RemoveFilter();
  if (ChoosesAlbums(currentCriteria)) {
    constexpr int lastAlbum = 10;
    const bool collections = std::ranges::any_of(values, [](int value) { return value > lastAlbum; });
    currentCriteria = collections ? Criteria::COLLECTION : Criteria::CATEGORY;
  }
  list->filterCriteraDictionary.insert_or_assign(std::string(NameOf(currentCriteria)),
                                                 {currentCriteria, std::move(values)});
  Changed();
}

void FilterViewController::RemoveFilter() {
  if (!List()) return;
  using enum Criteria;
  const auto erase = [this](std::initializer_list<Criteria> kinds) {
    size_t erased = 0;
    for (const Criteria kind : kinds) erased += list->filterCriteraDictionary.erase(NameOf(kind));
    return erased > 0;
  };
  const bool replaces =
      ChoosesAlbums(currentCriteria) ? erase({CATEGORY, COLLECTION}) : erase({currentCriteria});
  // A first choice of another kind is about all cards, not only about those owned or missing.
  if (!replaces) erase({OWNED, UNOWNED});
  Changed();
}

void FilterViewController::Choose(std::vector<int> values) {
  std::ranges::sort(values);
  if (values == CurrentValues()) return;
  values.empty() ? RemoveFilter() : CreateFilterCriteria(std::move(values));
}

void FilterViewController::SetRange(std::vector<int> values) {
  if (!List() || values == CurrentValues()) return;
  const std::string name(NameOf(currentCriteria));
  list->filterCriteraDictionary.erase(name);
  if (!values.empty())
    list->filterCriteraDictionary.insert_or_assign(name, {currentCriteria, std::move(values)});
  Changed();
}

std::vector<int> FilterViewController::CurrentValues() const {
  if (!List()) return {};
  const FilterCriteriaDictionary& criteria = list->filterCriteraDictionary;
  const FilterCriteria* current = criteria.Find(NameOf(currentCriteria));
  if (!current && ChoosesAlbums(currentCriteria)) {
    current = criteria.Find(NameOf(Criteria::COLLECTION));
    if (!current) current = criteria.Find(NameOf(Criteria::CATEGORY));
  }
  return current ? current->values : std::vector<int>{};
}

void FilterViewController::ShowFilterPopup() {
  CanvasOverlay& overlay = *CanvasOverlay::Instance();
  if (ChoosesAlbums(currentCriteria)) {
    overlay.Open<AlbumAndCollectionsFilterPopup>("Filtering/AlbumAndCollectionsFilterPopup").Edit(*this);
  } else if (IsOneOf(currentCriteria, Criteria::POWER, Criteria::ENERGY)) {
    overlay.Open<PowerEnergyFilterPopup>("Filtering/PowerEnergyFilterPopup").Edit(*this);
  } else {
    overlay.Open<FilterPopup>("Filtering/FilterPopup").Edit(*this);
  }
}

// --- Leaving ---

void FilterViewController::ApplyButtonPressed() {
  if (!IsOpen()) return;
  SlideView();
  if (!List()) return;
  if (std::exchange(filtersChanged, false) || list->UpdateCardIds()) list->FiltersChanged();
}

void FilterViewController::ClearAllFiltersButtonPressed() {
  if (!List()) return;
  list->ClearFilters();
  Changed();
}

void FilterViewController::SavePressed() {
  if (!List()) return;
  auto& view = CanvasOverlay::Instance()->Open<FilterSaveView>("Filtering/FilterSaveView");
  view.Save(list->filterCriteraDictionary);
  view.saved.Add(this, &FilterViewController::SavedFiltersPressed);
}

void FilterViewController::SavedFiltersPressed() {
  auto& saved = CanvasOverlay::Instance()->Open<FilterSavedCollectionsController>("Filtering/SavedFilters");
  saved.LoadCollections();
  saved.chosen.Add(this, [this](const std::vector<FilterCriteria>& criteria) {
    if (!List()) return;
    const auto order = list->currentSortingCondition;
    list->ClearFilters();
    list->currentSortingCondition = order;
    for (const FilterCriteria& criterion : criteria)
      list->filterCriteraDictionary.emplace(std::string(NameOf(criterion.criteriaEnum)), criterion);
    Changed();
    ApplyButtonPressed();
  });
}
