#pragma once
#include "engine/ui/ListView.h"
#include "progression/achievements/AchievementFilter.h"
#include "progression/tasks/AchievementRecords.h"

class FiltersContainerPanel;
class LoadedList;
class SearchContainerController;
class Text;

// All achievements, three a row: what was reached today, then one category after another; or whatever the
// player searches for, filters and sorts. To pick a finished one, as the profile does:
//
//   Templates::Create<AchievementsViewController>("Achievements/AchievementPicker", object()).picked = ...;
class AchievementsViewController : public Component, public ListSource {
 public:
  std::function<void(const TQAchievementTask&)> picked;                   // instead of opening it
  static bool IsRecentlyCompleted(const TQAchievementTask& achievement);  // since yesterday

  AchievementFilter& Filter();
  void ShowAchievements();
  void Open(const TQAchievementTask& achievement);
  void ToggleStar(const std::string& code);
  std::vector<std::string> Categories() const;

  int GetNumberOfCells(ListView&) override { return static_cast<int>(rows.size()); }
  float GetCellViewSize(ListView&, int dataIndex) override;
  CellView* GetCellView(ListView& scroller, int dataIndex, int cellIndex) override;
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  // A heading, or up to three achievements.
  struct Row {
    std::string title;
    std::vector<TQAchievementTask> achievements;
  };
  Ref<LoadedList> list;
  Ref<SearchContainerController> search;
  Ref<FiltersContainerPanel> filtersContainerPanel;
  Ref<Object> completedHeaderContainer, completedProgressBar;
  Ref<Text> completedProgressLabel, percentLabel;
  AchievementFilter pickersFilter;  // where only finished ones are offered
  std::string searched;
  std::vector<Row> rows;

  std::vector<TQAchievementTask> All() const;
  void ShowCompleted();
  void ShowFilters();
  void AddRows(const std::string& title, const std::vector<TQAchievementTask>& achievements);
  void AddCategories(const std::vector<TQAchievementTask>& achievements);
};
