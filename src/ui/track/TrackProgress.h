#pragma once
#include <cstdint>
#include <vector>

// How far points have come among the thresholds of a track.
struct TrackProgress {
  int64_t points = 0;
  int64_t previous = 0;  // the threshold reached last; 0 before the first
  int64_t next = 0;      // the one to come; 0 at the end
  bool atEnd = false;

  // `thresholds` from the lowest on.
  static TrackProgress Of(const std::vector<int64_t>& thresholds, int64_t points);
  // The way from a threshold to the next one, 0 to 1.
  float FillAfter(int64_t threshold) const;
  float Fill() const { return FillAfter(previous); }
};
