#include "store/packs/PackExperienceBar.h"

#include <algorithm>
#include <cmath>

PackExperienceBar::PackExperienceBar(int64_t xp, int64_t percent, int64_t threshold)
    : xp(xp), percent(percent), threshold(threshold) {
  if (percent >= 100) return;
  xpPerPercent = std::nearbyint(static_cast<double>(threshold - xp) / static_cast<double>(100 - percent));
  levelStart = static_cast<double>(xp) - xpPerPercent * static_cast<double>(percent);
}

void PackExperienceBar::Gain(int64_t amount) {
  xp += amount;
  if (xpPerPercent > 0)
    percent = std::lround(std::nearbyint((static_cast<double>(xp) - levelStart) / xpPerPercent));
}

float PackExperienceBar::Fill() const {
  const double part = percent != 0    ? static_cast<double>(percent) / 100
                      : threshold > 0 ? static_cast<double>(xp) / static_cast<double>(threshold)
                                      : 0;
  return static_cast<float>(std::clamp(part, 0.0, 1.0));
}
