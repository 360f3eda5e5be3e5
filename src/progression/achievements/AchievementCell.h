#pragma once
#include "engine/ui/ListView.h"
#include "progression/tasks/AchievementRecords.h"

class AchievementsViewController;
class TarvoRawImage;
class Text;
class Toggle;

// An achievement in the grid: a dark figure until it is done.
class AchievementCell : public Component {
 public:
  void SetData(AchievementsViewController& newView, const TQAchievementTask& newAchievement);
  void Bind(Binder& bind) override;

 private:
  Ref<AchievementsViewController> view;
  TQAchievementTask achievement;
  Ref<Object> doneFrame, light, progressBar, progressFill, doneMark;
  Ref<TarvoRawImage> achievementImage;
  Ref<Text> achievementTitle, progressLabel;
  Ref<Toggle> favouriteButton;
};

// Three of them.
class AchievementsCellView : public CellView {
 public:
  void SetData(AchievementsViewController& view, const std::vector<TQAchievementTask>& achievements);
  void Bind(Binder& bind) override;

 private:
  std::vector<Ref<AchievementCell>> rowCellViews;
};
