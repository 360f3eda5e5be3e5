#include "ui/track/TrackProgress.h"

TrackProgress TrackProgress::Of(const std::vector<int64_t>& thresholds, int64_t points) {
  TrackProgress progress{.points = points};
  for (const int64_t threshold : thresholds) {
    if (points < threshold) {
      progress.next = threshold;
      return progress;
    }
    progress.previous = threshold;
  }
  progress.atEnd = !thresholds.empty();
  return progress;
}

float TrackProgress::FillAfter(int64_t threshold) const {
  if (threshold < previous || atEnd) return 1;
  if (threshold > previous || next <= previous) return 0;
  return static_cast<float>(points - previous) / static_cast<float>(next - previous);
}
