#pragma once
#include "progression/tasks/TaskRecords.h"

struct TQAchievementTask : TaskRecord {
  int64_t completed_at = 0;  // epoch seconds; 0: not yet
  std::string category;      // its heading, in the player's language
  int64_t order_in_category = 0;

  template <class V>
  void Members(V&& v) {
    TaskRecord::Members(v);
    v("completed_at", completed_at);
    v("category", category);
    v("order_in_category", order_in_category);
  }
};

// A step on the track of achievement points.
struct TQAchievementLevel {
  int64_t threshold = 0;  // in points; also what it is claimed by
  bool is_unclaimed = false;
  std::string img, name;  // of the reward; the picture's file key
  TaskRewards rewards;

  template <class V>
  void Members(V&& v) {
    v("threshold", threshold);
    v("is_unclaimed", is_unclaimed);
    v("rewards", rewards);
    v.Setter("assets", [this](const Json& assets) {
      img = ValueOr(assets, "img", "");
      name = ValueOr(assets, "name", "");
    });
  }
};

struct TQAchievementRewardLevels {
  int64_t points = 0;
  std::vector<TQAchievementLevel> levels;

  template <class V>
  void Members(V&& v) {
    v("points", points);
    v("levels", levels);
  }
};
