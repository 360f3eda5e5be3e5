#include "engine/core/RectTransform.h"

#include <algorithm>

#include "engine/core/Object.h"

Vec2 RectTransform::OffsetMin() const { return AnchoredPosition() - sizeDelta * pivot; }
Vec2 RectTransform::OffsetMax() const { return AnchoredPosition() + sizeDelta * (Vec2{1, 1} - pivot); }

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
  if (anchorMin == min && anchorMax == max) return;
  anchorMin = min;
  anchorMax = max;
  SizeChanged();
}

void RectTransform::SetPivot(Vec2 value) { pivot = value; }

void RectTransform::SetSizeDelta(Vec2 value) {
  if (sizeDelta == value) return;
  sizeDelta = value;
  SizeChanged();
}

void RectTransform::SetOffsets(Vec2 min, Vec2 max) {
  SetSizeDelta(max - min);
  SetAnchoredPosition(min + sizeDelta * pivot);
}

void RectTransform::SizeChanged() {
  owner.MarkLayout();
  for (size_t i = 0; i < owner.Components().size(); ++i) owner.Components()[i]->OnRectChanged();
  for (size_t i = 0; i < owner.ChildCount(); ++i) {
    RectTransform& child = owner.Child(i).rect;
    if (child.anchorMin != child.anchorMax) child.SizeChanged();
  }
}

Vec2 RectTransform::ParentSize() const {
  const Object* parent = owner.Parent();
  return parent ? parent->rect.Size() : Vec2{};
}

Vec2 RectTransform::Size() const {
  const Vec2 spread = anchorMax - anchorMin;
  return spread == Vec2{} ? sizeDelta : ParentSize() * spread + sizeDelta;
}

void RectTransform::SetSize(Vec2 size) {
  const Vec2 spread = anchorMax - anchorMin;
  SetSizeDelta(spread == Vec2{} ? size : size - ParentSize() * spread);
}

void RectTransform::Stretch(float margin) {
  SetAnchors({0, 0}, {1, 1});
  SetOffsets({margin, margin}, {-margin, -margin});
}

Rect RectTransform::LocalRect() const {
  const Vec2 size = Size();
  return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
}

Vec2 RectTransform::AnchorPoint() const {
  const Object* parent = owner.Parent();
  if (!parent) return {};
  // Between the anchors, at the part that the pivot stands for.
  const Vec2 anchor = anchorMin + (anchorMax - anchorMin) * pivot;
  return (anchor - parent->rect.pivot) * parent->rect.Size();
}

Vec3 RectTransform::LocalPosition() const { return Vec3(AnchorPoint()) + anchoredPosition; }

void RectTransform::SetLocalPosition(Vec3 value) { anchoredPosition = value - Vec3(AnchorPoint()); }

Placement RectTransform::ToWorld() const {
  const Placement own = Placement::Of(LocalPosition(), rotation, scale);
  const Object* parent = owner.Parent();
  return parent ? parent->rect.ToWorld() * own : own;
}

void RectTransform::SetPosition(Vec3 value) {
  const Object* parent = owner.Parent();
  SetLocalPosition(parent ? parent->rect.ToWorld().InversePoint(value) : value);
}

Rotation RectTransform::WorldRotation() const {
  const Object* parent = owner.Parent();
  return parent ? parent->rect.WorldRotation() * rotation : rotation;
}

Rect RectTransform::WorldRect() const {
  const Placement placement = ToWorld();
  const Rect local = LocalRect();
  Vec2 low{INFINITY, INFINITY}, high{-INFINITY, -INFINITY};
  for (const Vec2 corner : {Vec2{local.x, local.y}, Vec2{local.Right(), local.y},
                            Vec2{local.x, local.Bottom()}, Vec2{local.Right(), local.Bottom()}}) {
    const Vec3 point = placement.Point(Vec3(corner));
    low = {std::min(low.x, point.x), std::min(low.y, point.y)};
    high = {std::max(high.x, point.x), std::max(high.y, point.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void RectTransform::CopyFrom(const RectTransform& other) {
  anchorMin = other.anchorMin;
  anchorMax = other.anchorMax;
  pivot = other.pivot;
  sizeDelta = other.sizeDelta;
  anchoredPosition = other.anchoredPosition;
  scale = other.scale;
  rotation = other.rotation;
}
