#pragma once
#include "engine/core/Binder.h"

class Toggle;

// Of the toggles below it only one is on.
class ToggleGroup : public Component {
 public:
  bool allowsNone = false;  // the player may turn the last one off

  Toggle* Current() const;  // null when none is on
  void TurnOffOthers(const Toggle& chosen, bool tell);

  void Bind(Binder& bind) override { bind.Value("allowsNone", allowsNone); }
};
