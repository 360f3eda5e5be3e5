#pragma once
#include "engine/core/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/ScrollAxis.h"

// A window onto its first child, which may be larger. Positions count from the top left.
//
//   <ScrollView direction="vertical"><Object id="content" layout="column" fit="height"> ...
//
// Inside another scroll view, a drag along the other direction goes to the outer one.
class ScrollView : public Graphic, public DragHandler, public PressHandler, public WheelHandler {
 public:
  ScrollView() = default;
  ScrollView(const ScrollView& other);

  bool horizontal = false, vertical = true;
  bool elastic = true, inertia = true;
  // Where more lies beyond an edge, the content fades out over so many units. Unless it is said, only upright
  // lists do: a page that fills its carousel is to be seen whole.
  std::optional<float> fade;

  Event<Vec2> scrolled;
  Event<bool> scrollingChanged;  // it began to move, or has come to rest
  Event<> dragBegan, dragEnded;

  Vec2 ScrollPosition() const;
  void SetScrollPosition(Vec2 place);  // at once; kept within the ends
  Vec2 ScrollEnd() const;              // the largest position
  Tween ScrollTo(Vec2 place, double seconds, Easing easing = {});
  // As far as it takes to see all of something inside.
  Tween ScrollIntoView(Object& part, double seconds = 0.3);
  void StopScrolling();
  bool IsScrolling() const { return scrolling; }
  bool IsDragged() const { return finger >= 0; }
  bool Runs() const;  // too fast for a finger to mean what passes by

  void Draw(DrawContext&) override {}  // it only takes touches
  void Bind(Binder& bind) override;
  void Awake() override;
  void Update() override;
  void OnDisable() override;
  bool OnBeginDrag(Pointer& pointer) override;
  void OnDrag(Pointer& pointer) override;
  void OnEndDrag(Pointer& pointer) override;
  void OnPointerDown(Pointer&) override { StopScrolling(); }
  void OnWheel(Pointer& pointer, Vec2 notches) override;

 protected:
  virtual void Measure();  // sets the ends of both axes
  virtual void Moved();    // puts things in their place and tells
  Tween GlideBy(double wayX, double wayY, double seconds, Easing easing);
  void SetLength(Vec2 size);

  ScrollAxis x, y;

 private:
  void HoldContent();
  void FadeEdges();
  void TellScrolling();
  void StopUnder(const Pointer& finger);

  Ref<Object> content;
  Ref<MaskArea> mask;
  Tween glide;
  int finger = -1;
  bool scrolling = false;
};
