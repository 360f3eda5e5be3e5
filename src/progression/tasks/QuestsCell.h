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
  // Comes up into its place, from so far below.
  void Rise(float way, double delay);
  void Vanish();
  void Bind(Binder& bind) override;

 private:
  Ref<QuestsViewController> view;
  Ref<Object> body, progressFill, refreshButton;
  Ref<TarvoRawImage> icon;
  Ref<Text> nameLabel, descriptionLabel, progressLabel;
};

// Above a section, with the time until there are new ones.
class QuestsHeaderCell : public CellView {
 public:
  void SetData(const std::string& title, int64_t expiration, bool shines = false);
  void Bind(Binder& bind) override;

 private:
  Ref<Localised> headerLabel;
  Ref<Object> clock;
  Ref<Countdown> timerLabel;
};
