#pragma once
#include "engine/ui/Control.h"

class Button : public Control, public ClickHandler {
 public:
  Button() { pressedScale = 0.95f; }

  Event<> clicked;  // besides the layout's click="..."
  Event<> refused;  // pressed while it can't be used: whoever knows why may say so

  void Click();  // as the player would
  void OnPointerClick(Pointer&) override { Click(); }
};
