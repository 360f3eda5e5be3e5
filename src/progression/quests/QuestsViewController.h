#pragma once
#include "engine/ui/ListView.h"
#include "progression/tasks/TaskRecords.h"

class LoadedList;
class QuestsCell;
class QuestsAndAchievementsSceneController;

// The player's quests: what is finished stands on top and is claimed here, each of the others leads to where
// it is done. With `special="true"` those of the season alone.
class QuestsViewController : public Component, public ListSource {
 public:
  virtual void Claim(QuestsCell& cell);
  void AskToRefresh(const TQQuestDetail& quest);
  void QuestPressed(const TQQuestDetail& quest);
  static void GoTo(const TQQuestDetail& quest);  // where it is done

  int GetNumberOfCells(ListView&) override { return static_cast<int>(rows.size()); }
  float GetCellViewSize(ListView&, int dataIndex) override;
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  // A heading, or a quest below it; neither in the warning.
  struct Row {
    std::string title;
    int64_t expiration = 0;  // epoch seconds; 0: it stays
    std::optional<TQQuestDetail> quest;
    bool canRefresh = false;
  };
  Ref<LoadedList> list;
  bool special = false, reportedAll = false;
  std::vector<Row> rows;

  void ShowQuests();
  void AddSection(const std::string& title, const QuestSection& section);
  Routine ClaimQuest(Ref<QuestsCell> cell);
  Routine Refresh(TQQuestDetail quest);
  void LeaveFirstSteps();
};
