#include "cards/filters/FilterPopup.h"

#include "app/Localised.h"
#include "cards/filters/CriteriaTexts.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<FilterPopup> registered;

// Options that can't be chosen together with the one just pressed.
bool Excludes(Criteria kind, int pressed, int other) {
  if (kind == Criteria::ABILITY) return pressed < 2 || other < 2;
  return kind == Criteria::ABILITY_DURATION && pressed < 2 && other < 2;
}
}  // namespace

void FilterPopup::Bind(Binder& bind) {
  SingleSelectPopup::Bind(bind);
  bind("resetButton", resetButton);
  bind.Action("ResetButtonPressed", &FilterPopup::ResetButtonPressed);
}

void FilterPopup::Ask(const std::string& title, const std::vector<std::string>& labels,
                      std::vector<int> selected, Answer answer) {
  optionsSelectedList = std::move(selected);
  done = std::move(answer);
  SetTitle(title);
  SetOptions(labels);
}

void FilterPopup::Edit(FilterViewController& panel) {
  kind = panel.currentCriteria;
  std::vector<std::string> labels;
  for (const char* option : OptionsOf(kind)) labels.push_back(Localised::Of(option));
  constexpr size_t craftedRarities = 4;
  if (kind == Criteria::RARITY && panel.List()->forCrafting) labels.resize(craftedRarities);
  Ask(Localised::Of(LookOf(kind).label), labels, panel.CurrentValues(),
      [controller = Ref(panel)](const std::vector<int>& chosen) {
        if (controller) controller->Choose(chosen);
      });
}

void FilterPopup::OptionPressed(int index) {
  if (std::erase(optionsSelectedList, index) == 0) {
    std::erase_if(optionsSelectedList, [&](int other) { return Excludes(kind, index, other); });
    optionsSelectedList.push_back(index);
  }
  UpdateButtonSelectedStatus();
}

void FilterPopup::UpdateButtonSelectedStatus() {
  SingleSelectPopup::UpdateButtonSelectedStatus();
  resetButton->SetActive(!optionsSelectedList.empty());
}

void FilterPopup::ResetButtonPressed() {
  optionsSelectedList.clear();
  UpdateButtonSelectedStatus();
}

void FilterPopup::DoneButtonPressed() {
  if (done) done(optionsSelectedList);
  Close();
}
