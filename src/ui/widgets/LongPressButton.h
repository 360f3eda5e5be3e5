#pragma once
#include "engine/ui/HoldButton.h"

// Tap, long press and release. Switched off with SetInteractable(false) it reports nothing and looks no
// different.
class LongPressButton : public HoldButton {
 public:
  LongPressButton() { disabledOpacity = 1; }
};

// The same button under the event names that card views use.
class LongPressEventTrigger : public LongPressButton {
 public:
  Event<>&onPress = pressStarted, &onRelease = released, &onClick = clicked, &onLongPress = held;
  float& durationThreshold = holdTime;  // seconds
};
