#pragma once
#include "ui/SingleSelectPopup.h"

// Lets the player choose among the languages on offer; all texts change at once.
class LanguagePopup : public SingleSelectPopup {
 public:
  int CheckCurrentSelection() override;
  void OptionPressed(int index) override;
  void Awake() override;
};
