#pragma once
#include "engine/core/Object.h"

// The cards below it float about their place in a loose cloud, and then fly one after another, straight or on
// a curve, to the centre of the circle that it stands on.
class FloatingCardStackContainerAnimation : public Component {
 public:
  float individualProgressTowardsTarget = 0;  // 0 to 1: the last card has arrived
  float masterProgressTowardsTarget = 0;      // no card is less far than that
  bool reverseCardOrderForIndividualProgress = false;
  float cloudModeToLineModeLerp = 0;     // 0 in the cloud, 1 on the line
  float linearToCurvedLineModeLerp = 1;  // 0: which is straight
  float lineToOffsetLineLerp = 0;        // how far each card strays from it at first
  float spreadInfluence = 0;             // drives the cards apart, this many times
  float spreadMultiplyer = 60;           // so far
  Vec2 cloudModeCloudExtents{60, 70};
  float cloudModeSpacing = 30;

  void SetupChildren();  // takes the cards that it has now
  void UpdatePositions();

  void Update() override;

 private:
  static constexpr int findUniquePositionMaxAttempts = 3;
  std::vector<Vec2> cloudPositions, lineOffsetPositions;
  bool isRunning = false;
  Vec2 FindCloudPosition() const;
  Vec2 PositionOnLine(size_t index, float progress) const;
  Vec2 PositionOnCurve(size_t index, float progress) const;
};
