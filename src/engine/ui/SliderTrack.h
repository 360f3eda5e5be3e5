#pragma once
#include "engine/ui/Control.h"

// What sliders share: a range of values that runs from the left end of the rectangle to its right end.
class SliderTrack : public Control, public ClickHandler, public DragHandler {
 public:
  float Minimum() const { return minimum; }
  void SetRange(float newMinimum, float newMaximum);
  void SetMaximum(float value) { SetRange(minimum, value); }

  void Bind(Binder& bind) override;
  void Awake() override;
  void OnPointerClick(Pointer& pointer) override;
  bool OnBeginDrag(Pointer& pointer) override;
  void OnDrag(Pointer& pointer) override;
  void OnEndDrag(Pointer&) override {}

 protected:
  virtual void Grab(float value, float movement) = 0;  // the player takes hold at this value
  virtual void Move(float value) = 0;                  // what was grabbed
  virtual void RangeChanged() = 0;
  virtual void Show() = 0;

  float Valid(float value) const;
  float Part(float value) const;  // of the whole track, 0 to 1
  void PlaceHandle(Object* handle, float value) const;
  void PlaceFill(Object* fill, float from, float to) const;

 private:
  float ValueAt(Vec2 place) const;

  float minimum = 0, maximum = 1;
  bool wholeNumbers = false;
};
