#include "progression/achievements/AchievementsViewController.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "app/Numbers.h"
#include "cards/filters/FiltersContainerPanel.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/data/Unicode.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "progression/achievements/AchievementCell.h"
#include "progression/achievements/AchievementDetailView.h"
#include "progression/achievements/AchievementFilter.h"
#include "progression/achievements/AchievementsFilterViewController.h"
#include "progression/quests/QuestsCell.h"
#include "progression/tasks/TaskRequests.h"
#include "progression/tasks/TasksManager.h"
#include "ui/lists/LoadedList.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/widgets/SearchContainerController.h"

namespace {

Registered<AchievementsViewController> registered;

constexpr size_t inARow = 3;
constexpr const char* recently = "Recently achieved";

TasksManager& Tasks() { return Customer::Instance()->Get<TasksManager>(); }

}  // namespace

AchievementFilter& AchievementsViewController::Filter() {
  return picked ? pickersFilter : Customer::Instance()->Get<AchievementFilter>();
}

bool AchievementsViewController::IsRecentlyCompleted(const TQAchievementTask& achievement) {
  constexpr int64_t day = 24 * 3600;
  return achievement.completed_at != 0 &&
         World::Current().clock.UtcSeconds() - achievement.completed_at < day;
}

void AchievementsViewController::Bind(Binder& bind) {
  bind("list", list)("search", search)("filtersContainerPanel", filtersContainerPanel);
  bind.Optional("completedHeaderContainer", completedHeaderContainer);
  bind.Optional("completedProgressBar", completedProgressBar).Optional("percentLabel", percentLabel);
  bind.Optional("completedProgressLabel", completedProgressLabel);
}

void AchievementsViewController::Start() {
  if (!Customer::Instance()) return;
  search->GetCountOfFilters = [this] { return Filter().Count(); };
  search->searched.Add(this, [this](const std::string& text) {
    searched = text;
    ShowAchievements();
    list->scroller->JumpToDataIndex(0);
  });
  search->filterPressed.Add(this, [this] { AchievementsFilterViewController::Open(*this); });
  filtersContainerPanel->clearAll = [this] {
    Filter() = {};
    ShowAchievements();
  };
  list->SetSource(*this);
  Tasks().updated.Add(this, &AchievementsViewController::ShowAchievements);
  Tasks().GetStarredTasks().Then(this, [this](bool) { ShowAchievements(); });
  ShowAchievements();
  list->Load<TasksAchievementsRequest>([this](const auto& answer) {
    Tasks().achievements = answer;
    // In another language they have other names.
    std::erase_if(Filter().categories, [&](const std::string& category) {
      return std::ranges::find(answer, category, &TQAchievementTask::category) == answer.end();
    });
    ShowAchievements();
  });
}

// --- What is shown ---

std::vector<TQAchievementTask> AchievementsViewController::All() const {
  std::vector<TQAchievementTask> all = Tasks().achievements;
  if (picked) std::erase_if(all, [](const TQAchievementTask& one) { return one.completed_at == 0; });
  return all;
}

std::vector<std::string> AchievementsViewController::Categories() const {
  std::vector<std::string> names;
  for (const TQAchievementTask& one : All())
    if (!one.category.empty() && std::ranges::find(names, one.category) == names.end())
      names.push_back(one.category);
  return names;
}

void AchievementsViewController::ShowAchievements() {
  const std::vector<TQAchievementTask> all = All();
  const AchievementFilter& filter = Filter();
  std::vector<TQAchievementTask> shown = filter.Apply(all, Tasks().starredAchievements);
  const bool isOrdered = filter.sort != AchievementFilter::Sort::None;
  rows.clear();
  if (!searched.empty()) shown = AchievementFilter::Search(shown, searched);
  if (isOrdered || !searched.empty()) {
    AddRows("", shown);
  } else {
    std::vector<TQAchievementTask> recent;
    std::ranges::copy_if(shown, std::back_inserter(recent), IsRecentlyCompleted);
    if (filter.Count() == 0) AddRows(recently, recent);
    AddCategories(shown);
  }
  list->whenEmpty.state = all.empty()        ? EmptyStateEnum::ACHIEVEMENTS_DONE
                          : searched.empty() ? EmptyStateEnum::ACHIEVEMENTS_FILTER
                                             : EmptyStateEnum::ACHIEVEMENTS_SEARCH;
  if (completedHeaderContainer) ShowCompleted();
  ShowFilters();
  list->ShowRows();
}

void AchievementsViewController::AddCategories(const std::vector<TQAchievementTask>& achievements) {
  for (const std::string& category : Categories()) {
    std::vector<TQAchievementTask> own;
    std::ranges::copy_if(achievements, std::back_inserter(own),
                         [&](const TQAchievementTask& one) { return one.category == category; });
    std::ranges::stable_sort(own, {}, &TQAchievementTask::order_in_category);
    AddRows(category, own);
  }
}

void AchievementsViewController::AddRows(const std::string& title,
                                         const std::vector<TQAchievementTask>& achievements) {
  if (!title.empty() && !achievements.empty()) rows.push_back({.title = title});
  for (size_t i = 0; i < achievements.size(); ++i) {
    if (i % inARow == 0) rows.emplace_back();
    rows.back().achievements.push_back(achievements[i]);
  }
}

void AchievementsViewController::ShowCompleted() {
  const auto& all = Tasks().achievements;
  if (all.empty()) return;  // they are on their way
  const auto done = std::ranges::count_if(all, &TQAchievementTask::completed_at);
  const float part = static_cast<float>(done) / static_cast<float>(all.size());
  completedProgressLabel->SetText(Localised::Of("You've completed [NUMBER]/[NUMBER]", done, all.size()));
  percentLabel->SetText(Numbers::Percent(std::round(part * 100)));
  TweenTo(completedProgressBar, Property::AnchorMax, Vec2{part, 1}, 0.5);
}

// A chip for each choice; its cross takes it back.
void AchievementsViewController::ShowFilters() {
  filtersContainerPanel->ClearAllTabs();
  if (!Filter().categories.empty())
    filtersContainerPanel->AddTab(ToUpper(Localised::Of("Category")), [this] {
      Filter().categories.clear();
      ShowAchievements();
    });
  for (const AchievementChoice& choice : AchievementChoice::All()) {
    const auto state = choice.StateIn(Filter());
    if (state == AchievementChoice::Off) continue;
    filtersContainerPanel->AddTab(ToUpper(choice.Label(state)), [this, choice] {
      choice.Clear(Filter());
      ShowAchievements();
    });
  }
}

float AchievementsViewController::GetCellViewSize(ListView&, int dataIndex) {
  return rows[dataIndex].title.empty() ? 392 : 72;
}

CellView* AchievementsViewController::GetCellView(ListView& scroller, int dataIndex, int) {
  const Row& row = rows[dataIndex];
  if (row.title.empty()) {
    auto& cell = scroller.TakeCell<AchievementsCellView>("Achievements/AchievementsRow");
    cell.SetData(*this, row.achievements);
    return &cell;
  }
  auto& header = scroller.TakeCell<QuestsHeaderCell>("Quests/QuestHeader");
  header.SetData(row.title, 0, row.title == recently);
  return &header;
}

// --- What can be done ---

void AchievementsViewController::Open(const TQAchievementTask& achievement) {
  if (picked) return picked(achievement);
  CanvasOverlay::Instance()
      ->Open<AchievementDetailView>("Achievements/AchievementDetailView")
      .Show(achievement);
}

void AchievementsViewController::ToggleStar(const std::string& code) {
  const auto& starred = Tasks().starredAchievements;
  const bool isStarred = std::ranges::find(starred, code) != starred.end();
  Tasks().SendStarredTasks(code, !isStarred);
}
