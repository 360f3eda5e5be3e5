/*
 * Puts values through Valid; a set that changes nothing ends there, otherwise handle and fill are
 * placed before anyone is told.
 */
#include "engine/ui/Slider.h"

void Slider::Bind(Binder& bind) {
  SliderTrack::Bind(bind);
  bind.Value("value", value).Optional("handle", handle).Optional("fill", fill);
  value = Valid(value);
}

void Slider::SetValue(float newValue) {
  newValue = Valid(newValue);
  if (value == newValue) return;
  value = newValue;
  Show();
  changed(value);
  object().Fire("change");
}

void Slider::Show() {
  PlaceHandle(handle, value);
  PlaceFill(fill, Minimum(), value);
}
