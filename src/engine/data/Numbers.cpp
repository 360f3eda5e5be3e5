/*
 * Rounds by the floating-point environment's mode, which sends halves to the even neighbour unless
 * the program changes it.
 */
#include "engine/data/Numbers.h"

#include <algorithm>
#include <cmath>
#include <limits>

double RoundHalfToEven(double value, int decimals) {
  // 0.125 with two decimals is scaled to 12.5, rounded to 12 and gives 0.12.
  const double scale = std::pow(10.0, decimals);
  const double scaled = value * scale;
  // Beyond 2^53 there are no fractions left to round.
  return std::abs(scaled) < 9007199254740992.0 ? std::nearbyint(scaled) / scale : value;
}

int RoundToInt(double value) {
  if (std::isnan(value)) return 0;
  constexpr double least = std::numeric_limits<int>::min();
  constexpr double greatest = std::numeric_limits<int>::max();
  // Clamped before the cast, which is undefined outside int's range.
  return static_cast<int>(std::clamp(std::nearbyint(value), least, greatest));
}
