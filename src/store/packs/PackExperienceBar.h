#pragma once
#include <cstdint>

// The player's way through the present level while cards add to it. The backend tells the way in percent; how
// much a percent is worth follows from what is missing to the next level.
class PackExperienceBar {
 public:
  PackExperienceBar() = default;
  PackExperienceBar(int64_t xp, int64_t percent, int64_t threshold);

  void Gain(int64_t amount);
  float Fill() const;  // 0 to 1
  int64_t Total() const { return xp; }
  int64_t Threshold() const { return threshold; }

 private:
  int64_t xp = 0, percent = 0, threshold = 0;
  double xpPerPercent = 0, levelStart = 0;

  void BeginLevel();  // the one that the experience has reached
};
