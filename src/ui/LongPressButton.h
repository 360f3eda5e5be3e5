#pragma once
#include "engine/ui/HoldButton.h"

// Tap, long press and release. Switched off with SetInteractable(false) it reports nothing and looks no
// different.
class LongPressButton : public HoldButton {
 public:
  LongPressButton() { disabledOpacity = 1; }
};
