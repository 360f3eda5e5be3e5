#include "engine/ui/RangeSlider.h"

void RangeSlider::Bind(Binder& bind) {
  SliderTrack::Bind(bind);
  bind.Value("low", low).Value("high", high);
  bind.Optional("lowHandle", lowHandle).Optional("highHandle", highHandle).Optional("fill", fill);
  low = Valid(low);
  high = std::max(low, Valid(high));
}

void RangeSlider::SetValues(float newLow, float newHigh) {
  newLow = Valid(newLow);
  newHigh = std::max(newLow, Valid(newHigh));
  if (low == newLow && high == newHigh) return;
  low = newLow;
  high = newHigh;
  Show();
  changed(low, high);
  object().Fire("change");
}

// The nearer handle. Of two in one place it is the one that can go the finger's way.
void RangeSlider::Grab(float value, float movement) {
  const float toLow = std::abs(value - low), toHigh = std::abs(value - high);
  movesHigh = low == high ? (movement != 0 ? movement > 0 : value > high) : toHigh < toLow;
}

void RangeSlider::Move(float value) {
  if (movesHigh) {
    SetHigh(value);
  } else {
    SetLow(value);
  }
}

void RangeSlider::Show() {
  PlaceHandle(lowHandle, low);
  PlaceHandle(highHandle, high);
  PlaceFill(fill, low, high);
}
