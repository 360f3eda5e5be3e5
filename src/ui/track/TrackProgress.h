#pragma once
#include <cstdint>
#include <vector>

// How far points have come among the thresholds of a track.
struct TrackProgress {
  int64_t points = 0;
  int64_t previous = 0;  // the threshold reached last; 0 before the first
  int64_t next = 0;      // the one to come; 0 at the end
  bool atEnd = false;
  bool countsInAll = false;  // is told from the beginning on, not from the threshold reached last

  // `thresholds` from the lowest on.
  static TrackProgress Of(const std::vector<int64_t>& thresholds, int64_t points);
  // The way from a threshold to the next one, 0 to 1.
  float FillAfter(int64_t threshold) const;
  float Fill() const { return FillAfter(previous); }
  // What is told of the way to the next threshold; at the end all points are.
  int64_t ToldSince() const { return atEnd || countsInAll ? 0 : previous; }
  int64_t PointsTold() const { return points - ToldSince(); }
  int64_t PointsWanted() const { return atEnd ? 0 : next - ToldSince(); }
};
