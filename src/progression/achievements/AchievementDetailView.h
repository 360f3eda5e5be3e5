#pragma once
#include "progression/tasks/AchievementRecords.h"
#include "ui/popups/Popup.h"

class TarvoRawImage;
class Text;
class Toggle;

// One achievement, large. With its switch the player follows it, and sees each step of it.
class AchievementDetailView : public Popup {
 public:
  // `owner` names another player whose it is.
  void Show(const TQAchievementTask& newAchievement, const std::string& owner = {});
  void Bind(Binder& bind) override;

 private:
  TQAchievementTask achievement;
  Ref<TarvoRawImage> achievementImage;
  Ref<Text> achievementTitle, achievementInfo, achievementCompletion, progressLabel;
  Ref<Toggle> notificationToggleButton;
  Ref<Object> collectedGlow, doneRow, progressBarContainer, progressFill, notificationRow;

  void NotificationTogglePressed();
};
