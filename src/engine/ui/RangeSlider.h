#pragma once
#include "engine/ui/SliderTrack.h"

// Two values that can meet but not pass each other. Its layout may have parts named "lowHandle", "highHandle"
// and "fill".
class RangeSlider : public SliderTrack {
 public:
  Event<float, float> changed;  // low and high; in layouts: change

  float Low() const { return low; }
  float High() const { return high; }
  void SetValues(float newLow, float newHigh);
  void SetLow(float value) { SetValues(std::min(value, high), high); }
  void SetHigh(float value) { SetValues(low, std::max(value, low)); }

  void Bind(Binder& bind) override;

 private:
  void Grab(float value, float movement) override;
  void Move(float value) override;
  void RangeChanged() override { SetValues(low, high); }
  void Show() override;

  float low = 0, high = 1;
  bool movesHigh = false;
  Ref<Object> lowHandle, highHandle, fill;
};
