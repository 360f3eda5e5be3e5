#pragma once
#include "engine/ui/SliderTrack.h"

// One value. Its layout may have parts named "handle" and "fill".
class Slider : public SliderTrack {
 public:
  Event<float> changed;  // in layouts: change

  float Value() const { return value; }
  void SetValue(float newValue);

  void Bind(Binder& bind) override;

 private:
  void Grab(float, float) override {}
  void Move(float newValue) override { SetValue(newValue); }
  void RangeChanged() override { SetValue(value); }
  void Show() override;

  float value = 0;
  Ref<Object> handle, fill;
};
