#pragma once
#include "engine/ui/ListView.h"
#include "progression/tasks/TaskRecords.h"

class Button;
class Countdown;
class Localised;
class QuestsViewController;
class TarvoRawImage;
class Text;

// A quest: `Quests/QuestCell` while it is open, `Quests/DoneQuestCell` with its reward to claim.
class QuestsCell : public CellView {
 public:
  TQQuestDetail quest;
  Ref<Object> rewards;  // they fly off from here
  Ref<Button> claimButton;

  void SetData(QuestsViewController& view, const TQQuestDetail& newQuest, bool canRefresh);
  void Vanish();
  void Bind(Binder& bind) override;

 private:
  Ref<QuestsViewController> view;
  Ref<Object> body, progressFill, refreshButton, completeBar;
  Ref<TarvoRawImage> icon;
  Ref<Text> nameLabel, descriptionLabel, progressLabel;
  RoutineHandle finishing;

  void ShowReward();
  void ShowProgress(bool canRefresh);
  Routine Finish();
};

// On top of all, until the player closes it for good.
class QuestsWarningHeader : public CellView {
 public:
  std::function<void()> closed;
  static bool IsDue();
  void Bind(Binder& bind) override;
};

// Above a section, with the time until there are new ones.
class QuestsHeaderCell : public CellView {
 public:
  void SetData(const std::string& title, int64_t expiration, bool shines = false, bool isDone = false);
  void Bind(Binder& bind) override;

 private:
  Ref<Localised> headerLabel;
  Ref<Object> clock, doneSign;
  Ref<Countdown> timerLabel;
};
