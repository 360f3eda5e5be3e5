#pragma once
#include "engine/ui/Control.h"

class Button : public Control, public ClickHandler {
 public:
  Button() { pressedScale = 0.95f; }

  Event<> clicked;  // besides the layout's click="..."

  void Click();  // as the player would: nothing happens while it can't be used
  void OnPointerClick(Pointer&) override { Click(); }
};
