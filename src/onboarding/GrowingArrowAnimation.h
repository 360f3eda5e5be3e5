#pragma once
#include "engine/core/Tween.h"

class Line;

// A line that draws itself along its points, led by the part "arrowhead" if it has one. It is unseen before.
//
//   <Line components="GrowingArrowAnimation" points="0 0 40 -90" animationTime="0.5"/>
class GrowingArrowAnimation : public Component {
 public:
  double animationTime = 1;

  void StartLineGrowAnimation();
  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  std::vector<Vec2> originalLinePoints;
  Ref<Line> line;
  Ref<Object> arrowhead;
  Tween growing;

  void HideLine();
  void GrowTo(float part);  // of the whole length
};
