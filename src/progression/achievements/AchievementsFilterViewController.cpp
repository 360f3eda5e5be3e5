#include "progression/achievements/AchievementsFilterViewController.h"

#include "app/Localised.h"
#include "cards/filters/FilterOption.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "progression/achievements/AchievementsViewController.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

Registered<AchievementsFilterViewController> registered;

using Filter = AchievementFilter;

constexpr AchievementChoice choices[] = {
    {"Starred", "Not starred", &Filter::starred},
    {"Achievements completed", "Not completed", &Filter::completed},
    {"In progress", "Not in progress", &Filter::inProgress},
    {"From A to Z", "From Z to A", nullptr, Filter::Sort::Name},
    {"Nearest to completion", "Farthest from completion", nullptr, Filter::Sort::NearestCompletion},
    {"Completed last", "Completed first", nullptr, Filter::Sort::DateCompleted},
};

}  // namespace

std::span<const AchievementChoice> AchievementChoice::All() { return choices; }

void AchievementChoice::Press(Filter& chosen) const {
  filter ? void(chosen.*filter = Filter::Next(chosen.*filter)) : chosen.Press(sort);
}

void AchievementChoice::Clear(Filter& chosen) const {
  filter ? void(chosen.*filter = Filter::Either) : void(chosen.sort = Filter::Sort::None);
}

AchievementChoice::State AchievementChoice::StateIn(const Filter& chosen) const {
  if (filter) return static_cast<State>(chosen.*filter);
  return chosen.sort != sort ? Off : chosen.turned ? Turned : On;
}

std::string AchievementChoice::Label(State state) const {
  return Localised::Of(state == Turned ? opposite : label);
}

// --- The panel ---

void AchievementsFilterViewController::Open(AchievementsViewController& screen) {
  auto& panel = CanvasOverlay::Instance()->Open<AchievementsFilterViewController>(
      "Achievements/AchievementsFilterView");
  panel.screen = screen;
  panel.Setup();
  panel.SlideView();
}

void AchievementsFilterViewController::Bind(Binder& bind) {
  BluePrintSlideViewController::Bind(bind);
  bind("filters", filters)("categories", categories)("orders", orders)("clearAllButton", clearAllButton);
  bind.Action("ApplyButtonPressed", &AchievementsFilterViewController::SlideView);
  bind.Action("ClearAllFiltersButtonPressed", std::function([this](Object&) {
                screen->Filter() = {};
                Changed();
              }));
}

void AchievementsFilterViewController::Update() {
  if (!screen) DestroySlideView();
}

void AchievementsFilterViewController::Setup() {
  for (const auto& list : {filters, categories, orders}) list->DestroyChildren();
  clearAllButton->SetActive(screen->Filter().Count() > 0 || screen->Filter().sort != Filter::Sort::None);
  for (const AchievementChoice& choice : choices) {
    if (screen->picked && choice.IsAboutOpenOnes()) continue;
    const auto state = choice.StateIn(screen->Filter());
    const char* marks[] = {
        "BlueprintSlideView/Unselected Circle",
        choice.filter ? "BlueprintSlideView/Seleted Tick Circle" : "BlueprintSlideView/Seleted Arrow Circle",
        choice.filter ? "BlueprintSlideView/Seleted Cross Circle"
                      : "BlueprintSlideView/Seleted Arrow Circle Up"};
    AddOption(choice.filter ? *filters : *orders, choice.Label(state), state != AchievementChoice::Off,
              marks[state], [this, choice] { choice.Press(screen->Filter()); });
  }
  for (const std::string& category : screen->Categories()) {
    const bool on =
        std::ranges::find(screen->Filter().categories, category) != screen->Filter().categories.end();
    AddOption(*categories, category, on,
              on ? "BlueprintSlideView/Seleted Tick Circle" : "BlueprintSlideView/Unselected Circle",
              [this, category] {
                if (std::erase(screen->Filter().categories, category) == 0)
                  screen->Filter().categories.push_back(category);
              });
  }
}

void AchievementsFilterViewController::AddOption(Object& list, const std::string& label, bool on,
                                                 const std::string& mark, std::function<void()> press) {
  Object& option = Templates::Create("Achievements/AchievementOption", list);
  option.Find("label")->Get<Text>()->SetText(label);
  ShowOptionState(option, on, mark);
  option.Get<Button>()->clicked.Add(this, [this, press = std::move(press)] {
    press();
    Changed();
  });
}

void AchievementsFilterViewController::Changed() {
  Setup();
  screen->ShowAchievements();
}
