#include "store/packs/PackExperienceBar.h"

#include <algorithm>
#include <cmath>

#include "progression/levels/XPLevelRanksHelper.h"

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
  if (xp >= threshold) BeginLevel();
}

void PackExperienceBar::BeginLevel() {
  const auto& levels = XPLevelRanksHelper::LevelsList();
  const auto next = std::ranges::upper_bound(levels, xp, {}, &RWRank::xp_threshold);
  if (next == levels.begin() || next == levels.end()) return;
  const int64_t start = std::prev(next)->xp_threshold, end = next->xp_threshold;
  *this = PackExperienceBar(xp, 100 * (xp - start) / (end - start), end);
}

float PackExperienceBar::Fill() const { return std::clamp(static_cast<float>(percent) / 100, 0.0f, 1.0f); }
