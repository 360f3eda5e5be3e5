#include "cards/filters/FilterOption.h"

#include "app/Localised.h"
#include "cards/filters/CriteriaTexts.h"
#include "cards/filters/FilterViewController.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "ui/effects/TextGradientHook.h"

namespace {
Registered<FilterOption> option;
Registered<SortOption> sortOption;

void ShowRow(const Object& row, const char* label, bool on, const std::string& mark) {
  row.Find("label")->Get<Localised>()->Show(label);
  ShowOptionState(row, on, mark);
}

Criteria ReadKind(Binder& bind, const char* attribute) {
  std::string name = "NONE";
  bind.Value(attribute, name);
  if (const auto kind = CriteriaNamed(name)) return *kind;
  throw std::runtime_error("there is no criterion '" + name + "'");
}
}  // namespace

void ShowOptionState(const Object& row, bool on, const std::string& mark) {
  row.Get<Image>()->SetSprite(on ? "BlueprintSlideView/Selected Container State"
                                 : "BlueprintSlideView/Unselected Container State");
  row.GetInChildren<TextGradientHook>()->SetGradient(on ? 1 : 0);
  row.Find("SelectedCircle")->Get<Image>()->SetSprite(mark);
}

void FilterOption::Bind(Binder& bind) {
  kind = ReadKind(bind, "kind");
  opposite = ReadKind(bind, "opposite");
  bind.Action("Pressed", &FilterOption::Pressed);
}

void FilterOption::Show(const FilteredList& list) {
  const auto has = [&](Criteria criterion) {
    return list.filterCriteraDictionary.contains(NameOf(criterion));
  };
  const bool off = opposite != Criteria::NONE && has(opposite);
  const bool on =
      off || has(kind) || (kind == Criteria::CARDTYPE && has(Criteria::CARDTYPECRAFTING)) ||
      (kind == Criteria::ALBUM_AND_COLLECTIONS && (has(Criteria::CATEGORY) || has(Criteria::COLLECTION)));
  const char* mark = off                          ? "BlueprintSlideView/Seleted Cross Circle"
                     : on                         ? "BlueprintSlideView/Seleted Tick Circle"
                     : opposite == Criteria::NONE ? "Icons/Forward"
                                                  : "BlueprintSlideView/Unselected Circle";
  ShowRow(object(), LookOf(off ? opposite : kind).label, on, mark);
}

void FilterOption::Pressed() { object().GetInParent<FilterViewController>()->OptionPressed(*this); }

void SortOption::Bind(Binder& bind) {
  bind.Choice("sort", sort,
              {"ID", "NAME", "RECEIVED", "RARITY", "COST", "POWER", "CARDLEVEL", "NUMBEROWNED",
               "FUSION_READINESS", "SEARCHING", "LAST_MODIFIED"});
  bind.Action("Pressed", &SortOption::Pressed);
}

void SortOption::Show(const FilteredList& list) {
  const bool on = list.currentSortingCondition == sort;
  const bool turned = list.ascending != StartsAscending(sort);
  ShowRow(object(), LookOf(sort).label, on,
          !on      ? "BlueprintSlideView/Unselected Circle"
          : turned ? "BlueprintSlideView/Seleted Arrow Circle Up"
                   : "BlueprintSlideView/Seleted Arrow Circle");
}

void SortOption::Pressed() { object().GetInParent<FilterViewController>()->SortPressed(sort); }
