#include "progression/achievements/AchievementDetailView.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "app/Numbers.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"
#include "engine/ui/Toggle.h"
#include "progression/achievements/AchievementsViewController.h"
#include "progression/tasks/TasksManager.h"
#include "ui/effects/FlashShineOccasionally.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {

Registered<AchievementDetailView> registered;

TasksManager& Tasks() { return Customer::Instance()->Get<TasksManager>(); }

}  // namespace

void AchievementDetailView::Bind(Binder& bind) {
  bind("achievementImage", achievementImage)("achievementTitle", achievementTitle);
  bind("achievementInfo", achievementInfo)("achievementCompletion", achievementCompletion);
  bind("progressLabel", progressLabel)("notificationToggleButton", notificationToggleButton);
  bind("collectedGlow", collectedGlow)("doneRow", doneRow)("progressBarContainer", progressBarContainer);
  bind("progressFill", progressFill)("notificationRow", notificationRow);
  bind.Action("TogglePressed", &AchievementDetailView::NotificationTogglePressed);
}

void AchievementDetailView::Show(const TQAchievementTask& newAchievement, const std::string& owner) {
  achievement = newAchievement;
  const bool done = achievement.completed_at != 0;
  achievementTitle->SetText(achievement.name);
  achievementInfo->SetText(achievement.description.empty() ? "???" : achievement.description);
  collectedGlow->SetActive(done);
  doneRow->SetActive(done);
  const auto completion = [owner](int64_t at) {
    const std::string date = Numbers::Date(at);
    return owner.empty() ? Localised::Of("Completed: [Date]", date)
                         : Localised::Of("Completed by: [Date]", owner, date);
  };
  achievementCompletion->SetText({achievement.completed_at, completion});
  progressBarContainer->SetActive(!done);
  progressLabel->SetText(Numbers::Grouped(achievement.progress) + "/" +
                         Numbers::Grouped(achievement.threshold));
  TweenTo(progressFill, Property::AnchorMax, Vec2{achievement.Part(), 1}, 0.5);
  notificationRow->SetActive(owner.empty());
  const auto& starred = Tasks().starredAchievements;
  notificationToggleButton->SetOnQuietly(std::ranges::find(starred, achievement.code) != starred.end());
  ImageManager::LoadImageForKey(achievement.img, achievementImage, [this, done](const TexturePtr&) {
    achievementImage->color = done ? Color::White() : Theme::Get().ColorOf("faint");
  });
  if (owner.empty() && AchievementsViewController::IsRecentlyCompleted(achievement))
    achievementImage->object().Get<FlashShineOccasionally>()->StartFlashesAnimation();
  achievementImage->object().rect.SetScale(0.8f);
  TweenTo(achievementImage->object(), Property::Scale, 1, 0.25).Ease(Easing::OutQuad);
}

// Whoever switches it on sees at once what will come. A failed request puts the switch back.
void AchievementDetailView::NotificationTogglePressed() {
  const bool on = notificationToggleButton->IsOn();
  if (on) {
    UpdatedTask sample;
    static_cast<TaskRecord&>(sample) = achievement;
    sample.type = "achievement";
    TasksManager::CreateAndShowTaskNotification(sample);
  }
  Tasks().SendStarredTasks(achievement.code, on).Then(this, [this, on](bool accepted) {
    if (!accepted) notificationToggleButton->SetOnQuietly(!on);
  });
}
