#pragma once
#include "engine/core/Object.h"

// Sets its shown children on a circle, evenly, the first at the top.
class RadialLayoutGroup : public Component {
 public:
  float radius = 50;

  void SetItemCount(int count);  // shows so many of its children
  void SetPositions();
  Object* GetActiveChildAtIndex(size_t index) const;
  static Vec2 GetPositionFromAngle(float angle, float radius);

  void Bind(Binder& bind) override;
};
