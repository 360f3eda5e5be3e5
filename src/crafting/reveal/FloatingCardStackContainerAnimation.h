#pragma once
#include "engine/core/Object.h"

// The cards below it float about their place in a loose cloud, and then fly one after another, on a curve, to
// the centre of the circle that it stands on.
class FloatingCardStackContainerAnimation : public Component {
 public:
  float individualProgressTowardsTarget = 0;  // 0 to 1: the last card has arrived
  float cloudModeToLineModeLerp = 0;          // 0 in the cloud, 1 on the curve
  Vec2 cloudModeCloudExtents{60, 70};
  float cloudModeSpacing = 30;

  void SetupChildren();  // takes the cards that it has now
  void UpdatePositions();

  void Update() override;

 private:
  static constexpr int findUniquePositionMaxAttempts = 3;
  std::vector<Vec2> cloudPositions;
  bool isRunning = false;
  Vec2 FindCloudPosition() const;
  Vec2 PositionOnCurve(size_t index, float progress) const;
};
