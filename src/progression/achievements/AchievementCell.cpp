#include "progression/achievements/AchievementCell.h"

#include "account/Customer.h"
#include "app/Numbers.h"
#include "engine/core/Binder.h"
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
Registered<AchievementCell> cell;
Registered<AchievementsCellView> row;
}  // namespace

void AchievementCell::Bind(Binder& bind) {
  bind("doneFrame", doneFrame)("light", light)("progressBar", progressBar)("progressFill", progressFill);
  bind("doneMark", doneMark)("achievementImage", achievementImage)("achievementTitle", achievementTitle);
  bind("progressLabel", progressLabel)("favouriteButton", favouriteButton);
  bind.Action("CellButtonPressed", std::function([this](Object&) { view->Open(achievement); }));
  bind.Action("StarPressed", std::function([this](Object&) { view->ToggleStar(achievement.code); }));
}

void AchievementCell::SetData(AchievementsViewController& newView, const TQAchievementTask& newAchievement) {
  view = newView;
  achievement = newAchievement;
  const bool done = achievement.completed_at != 0;
  const auto& starred = Customer::Instance()->Get<TasksManager>().starredAchievements;
  doneFrame->SetActive(done);
  doneMark->SetActive(done);
  const bool isNew = AchievementsViewController::IsRecentlyCompleted(achievement);
  light->SetActive(isNew);
  auto* shine = achievementImage->object().Get<FlashShineOccasionally>();
  isNew ? shine->StartFlashesAnimation() : shine->StopFlashes();
  achievementTitle->SetText(achievement.name);
  progressBar->SetActive(!done && achievement.progress > 0);
  progressFill->rect.SetAnchors({0, 0}, {achievement.Part(), 1});
  progressLabel->SetText(Numbers::Grouped(achievement.progress) + "/" +
                         Numbers::Grouped(achievement.threshold));
  favouriteButton->SetOnQuietly(std::ranges::find(starred, achievement.code) != starred.end());
  ImageManager::LoadImageForKey(achievement.img, achievementImage, [this, done](const TexturePtr&) {
    achievementImage->color = done ? Color::White() : Theme::Get().ColorOf("faint");
  });
}

void AchievementsCellView::Bind(Binder& bind) { bind("cell", rowCellViews); }

void AchievementsCellView::SetData(AchievementsViewController& view,
                                   const std::vector<TQAchievementTask>& achievements) {
  for (size_t i = 0; i < rowCellViews.size(); ++i) {
    const bool exists = i < achievements.size();
    rowCellViews[i]->object().SetActive(exists);
    if (exists) rowCellViews[i]->SetData(view, achievements[i]);
  }
}
