#include "progression/tasks/TaskNotification.h"

#include "app/Localised.h"
#include "app/Numbers.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {

Registered<TaskNotification> registered;

// The first that the type's text holds.
std::string TitleOf(const std::string& type) {
  constexpr std::pair<const char*, const char*> titles[] = {
      {"achievement", "ACHIEVEMENT"},
      {"seasonal_daily", "SEASON DAILY QUEST"},
      {"seasonal_weekly", "SEASON WEEKLY QUEST"},
      {"special", "SPECIAL QUEST"},
      {"beginner", "BEGINNER QUEST"},
      {"daily", "DAILY QUEST"},
      {"weekly", "WEEKLY QUEST"},
  };
  for (const auto& [part, title] : titles) {
    if (type.find(part) != std::string::npos) return Localised::Of(title);
  }
  return Localised::Of("QUEST");
}

}  // namespace

void TaskNotification::Bind(Binder& bind) {
  bind("progressLabel", progressLabel)("progressFill", progressFill)("icon", icon);
}

void TaskNotification::ShowIcon() { ImageManager::LoadImageForKey(updatedTask.img, icon); }

void TaskNotification::Opened() {
  ShowIcon();
  const int64_t threshold = std::max<int64_t>(1, updatedTask.threshold);
  // A task that starts anew with its completion has been completed, not set back.
  const bool justDone = updatedTask.numNewCompletions > 0 && updatedTask.progress == 0;
  const int64_t progress = justDone ? threshold : updatedTask.progress;
  SetText(TitleOf(updatedTask.type), true);
  SetText(updatedTask.name, false);
  progressLabel->SetText(Numbers::Grouped(progress) + "/" + Numbers::Grouped(threshold));
  const float part = std::clamp(static_cast<float>(progress) / static_cast<float>(threshold), 0.0f, 1.0f);
  TweenTo(progressFill, Property::AnchorMax, {part, 1}, 0.7).Delay(0.4);
}
