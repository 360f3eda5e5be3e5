/*
 * Turns places on the screen into values of a range, and values into anchors within the track.
 * Clicks and drags go through ValueAt to Grab and Move, which the slider itself supplies, and
 * PlaceHandle and PlaceFill go the other way. SetRange calls RangeChanged before Show, so that the
 * value can be fitted to the new range before it is shown.
 */
#include "engine/ui/SliderTrack.h"

void SliderTrack::Bind(Binder& bind) {
  Control::Bind(bind);
  bind.Value("minimum", minimum).Value("maximum", maximum).Value("wholeNumbers", wholeNumbers);
}

void SliderTrack::Awake() {
  Control::Awake();
  Show();
}

void SliderTrack::SetRange(float newMinimum, float newMaximum) {
  minimum = newMinimum;
  maximum = std::max(newMinimum, newMaximum);
  RangeChanged();
  Show();
}

float SliderTrack::Valid(float value) const {
  return std::clamp(wholeNumbers ? std::round(value) : value, minimum, maximum);
}

float SliderTrack::Part(float value) const {
  return maximum > minimum ? (value - minimum) / (maximum - minimum) : 0;
}

// The place is brought into the track's own space first. On a track from x -100 that is 200 wide,
// x 50 is the part 0.75, which in a range of 0 to 10 gives 7.5: rounding is left to Valid.
float SliderTrack::ValueAt(Vec2 place) const {
  const Rect track = object().rect.LocalRect();
  const float x = object().rect.ToWorld().InversePoint(place).x;
  const float part = track.width > 0 ? std::clamp((x - track.x) / track.width, 0.0f, 1.0f) : 0;
  return minimum + part * (maximum - minimum);
}

void SliderTrack::PlaceHandle(Object* handle, float value) const {
  if (!handle) return;
  RectTransform& rect = handle->rect;
  rect.SetAnchors({Part(value), rect.AnchorMin().y}, {Part(value), rect.AnchorMax().y});
  rect.SetAnchoredPosition({0, rect.AnchoredPosition().y});
}

void SliderTrack::PlaceFill(Object* fill, float from, float to) const {
  if (!fill) return;
  RectTransform& rect = fill->rect;
  const Vec2 low = rect.OffsetMin(), high = rect.OffsetMax();
  rect.SetAnchors({Part(from), rect.AnchorMin().y}, {Part(to), rect.AnchorMax().y});
  rect.SetOffsets({0, low.y}, {0, high.y});
}

void SliderTrack::OnPointerClick(Pointer& pointer) {
  if (!Interactable()) return;
  const float value = ValueAt(pointer.position);
  Grab(value, 0);
  Move(value);
}

// A drag that goes up or down is meant for the list around the slider.
bool SliderTrack::OnBeginDrag(Pointer& pointer) {
  const Vec2 movement = pointer.position - pointer.pressPosition;
  if (!Interactable() || std::abs(movement.x) < std::abs(movement.y)) return false;
  // Takes hold where the press began, since the pointer has moved on by now.
  Grab(ValueAt(pointer.pressPosition), movement.x);
  return true;
}

void SliderTrack::OnDrag(Pointer& pointer) {
  if (Interactable()) Move(ValueAt(pointer.position));
}
