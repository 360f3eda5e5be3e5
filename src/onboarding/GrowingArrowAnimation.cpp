#include "onboarding/GrowingArrowAnimation.h"

#include <numbers>

#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Line.h"

namespace {
Registered<GrowingArrowAnimation> registered;
}

void GrowingArrowAnimation::Bind(Binder& bind) {
  bind.Value("animationTime", animationTime).Optional("arrowhead", arrowhead);
}

void GrowingArrowAnimation::Awake() {
  line = object().Get<Line>();
  originalLinePoints = line->points;
  HideLine();
}

void GrowingArrowAnimation::HideLine() {
  growing.Kill();
  line->points.clear();
  if (arrowhead) arrowhead->SetActive(false);
}

void GrowingArrowAnimation::StartLineGrowAnimation() {
  HideLine();
  growing =
      TweenValue(this, 0.0f, 1.0f, animationTime, [this](float part) { GrowTo(part); }).Ease(Easing::OutQuad);
}

void GrowingArrowAnimation::GrowTo(float part) {
  const std::vector<Vec2>& path = originalLinePoints;
  float left = 0;
  for (size_t i = 1; i < path.size(); ++i) left += (path[i] - path[i - 1]).Length();
  left *= part;
  line->points.clear();
  for (size_t i = 1; i < path.size(); ++i) {
    const Vec2 way = path[i] - path[i - 1];
    const float length = way.Length();
    line->points.push_back(path[i - 1]);
    if (left > length && i + 1 < path.size()) {
      left -= length;
      continue;
    }
    const Vec2 end = length > 0 ? path[i - 1] + way * std::min(left / length, 1.0f) : path[i];
    line->points.push_back(end);
    if (!arrowhead) return;
    arrowhead->SetActive(true);
    arrowhead->rect.SetAnchoredPosition(end);
    arrowhead->rect.SetAngle(std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
    return;
  }
}
