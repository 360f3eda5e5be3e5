#pragma once
#include "ui/popups/SingleSelectPopup.h"

// Lets the player choose among the languages on offer; all texts change at once.
class LanguagePopup : public SingleSelectPopup {
 public:
  static void Open();
  int CheckCurrentSelection() override;
  void OptionPressed(int index) override;
  void Awake() override;
  // New texts for the cards come first, if need be.
  void DoneButtonPressed() override;

 private:
  std::string languageBefore;
};
