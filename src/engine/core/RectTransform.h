#pragma once
#include "engine/core/Rotation.h"

class Object;

// Where an object lies: a rectangle anchored to its parent's. y points up; lengths are in the canvas's units.
// Anchors are fractions of the parent's rectangle; the offsets are the distances of the own corners from
// them.
class RectTransform {
 public:
  explicit RectTransform(Object& owner) : owner(owner) {}

  Vec2 AnchorMin() const { return anchorMin; }
  Vec2 AnchorMax() const { return anchorMax; }
  Vec2 Pivot() const { return pivot; }
  Vec2 AnchoredPosition() const { return {anchoredPosition.x, anchoredPosition.y}; }
  Vec3 AnchoredPosition3D() const { return anchoredPosition; }
  Vec2 SizeDelta() const { return sizeDelta; }
  Vec2 OffsetMin() const;
  Vec2 OffsetMax() const;
  Vec3 LocalScale() const { return scale; }
  const Rotation& LocalRotation() const { return rotation; }
  float Angle() const { return rotation.Angles().z; }

  void SetAnchors(Vec2 min, Vec2 max);
  void SetPivot(Vec2 value);  // the rectangle stays where its anchored position says, so it moves
  void SetAnchoredPosition(Vec2 value) { SetAnchoredPosition3D({value.x, value.y, anchoredPosition.z}); }
  void SetAnchoredPosition3D(Vec3 value) { anchoredPosition = value; }
  void SetSizeDelta(Vec2 value);
  void SetOffsets(Vec2 min, Vec2 max);
  void SetOffsetMin(Vec2 value) { SetOffsets(value, OffsetMax()); }
  void SetOffsetMax(Vec2 value) { SetOffsets(OffsetMin(), value); }
  void SetScale(Vec3 value) { scale = value; }
  void SetScale(float value) { scale = {value, value, value}; }
  void SetRotation(const Rotation& value) { rotation = value; }
  void SetAngle(float degrees) { rotation = Rotation::Angle(degrees); }

  // The resulting size, whatever the anchors.
  Vec2 Size() const;
  float Width() const { return Size().x; }
  float Height() const { return Size().y; }
  void SetSize(Vec2 size);
  void SetWidth(float width) { SetSize({width, Height()}); }
  void SetHeight(float height) { SetSize({Width(), height}); }
  // Fills the parent, less a margin.
  void Stretch(float margin = 0);
  void CopyFrom(const RectTransform& other);

  // Own rectangle in own space: the pivot is the origin.
  Rect LocalRect() const;
  // The place of the pivot in the parent's space, measured from the parent's pivot.
  Vec3 LocalPosition() const;
  void SetLocalPosition(Vec3 value);
  // In the space shared by all objects of the screen.
  Vec3 Position() const { return ToWorld().place; }
  void SetPosition(Vec3 value);
  Rotation WorldRotation() const;
  Placement ToWorld() const;
  Rect WorldRect() const;  // the box around the four corners

 private:
  void SizeChanged();
  Vec2 ParentSize() const;
  Vec2 AnchorPoint() const;  // the place that anchoredPosition counts from, from the parent's pivot

  Object& owner;
  Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f}, sizeDelta{100, 100};
  Vec3 anchoredPosition{}, scale{1, 1, 1};
  Rotation rotation;
};
