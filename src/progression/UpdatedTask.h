#pragma once
#include <cstdint>
#include <string>

#include "engine/data/Json.h"

// How far a quest or an achievement has come since the last report.
struct UpdatedTask {
  std::string code, name, description;
  std::string
      type;  // "achievement", or holds the quest's section: "seasonal_daily", "beginner", "weekly" ...
  int64_t progress = 0, threshold = 0;
  int64_t numNewCompletions = 0;  // by this report
  Json attributes;
  template <class V>
  void Members(V&& v) {
    v("code", code);
    v("name", name);
    v("description", description);
    v("type", type);
    v("progress", progress);
    v("threshold", threshold);
    v("numNewCompletions", numNewCompletions);
    v("attributes", attributes);
  }
};
