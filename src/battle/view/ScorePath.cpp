#include "battle/view/ScorePath.h"

#include <algorithm>
#include <iterator>

float ScorePath::PlaceOf(int scoreDifference) {
  if (scoreDifference <= waypoints[0].targetScore) return waypoints[0].pos;
  const auto* upper = std::ranges::find_if(
      waypoints, [&](const Waypoint& point) { return point.targetScore >= scoreDifference; });
  if (upper == std::end(waypoints)) return waypoints[std::size(waypoints) - 1].pos;
  const Waypoint& lower = upper[-1];
  const float part = static_cast<float>(scoreDifference - lower.targetScore) /
                     static_cast<float>(upper->targetScore - lower.targetScore);
  return lower.pos + (upper->pos - lower.pos) * part;
}
