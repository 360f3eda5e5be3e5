#pragma once
#include "progression/tasks/TaskRecords.h"

// How far a quest or an achievement has come since the last report.
struct UpdatedTask : TaskRecord {
  // "achievement", or holds the quest's section: "seasonal_daily", "beginner", "weekly" ...
  std::string type;
  int64_t numNewCompletions = 0;  // by this report

  bool IsAchievement() const { return type == "achievement"; }
  bool IsNews() const { return numNewCompletions > 0 || IsCompleted(); }

  template <class V>
  void Members(V&& v) {
    TaskRecord::Members(v);
    v("type", type);
    v("numNewCompletions", numNewCompletions);
  }
};
