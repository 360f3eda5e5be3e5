#pragma once
#include <optional>

#include "matches/challenges/CustomRulesSlideViewController.h"
#include "ui/popups/Popup.h"

class Button;
class TextField;

// Chooses the value of one custom rule: one on offer, or for most rules any other number.
class CustomRulesValuePopup : public Popup {
 public:
  static void Open(CustomRulesSlideViewController& panel, CustomRule::Kind kind, size_t slot = 0);

  void Bind(Binder& bind) override;

 private:
  Ref<CustomRulesSlideViewController> customRulesSlideViewController;
  Ref<Text> titleLabel, refusalLabel;
  Ref<Object> buttons, resetButton;
  Ref<TextField> inputField;
  Ref<Button> doneButton;
  CustomRule::Kind currentRule = CustomRule::Rounds;
  size_t slot = 0;  // of the featured collection whose boost it is
  std::optional<int> ruleValue;

  void Setup();
  void Refresh();
  std::string WhyNot(int value) const;
  void ValueButtonPressed(int value);
  void InputFieldValueChanged();
  void ResetButtonPressed();
  void DoneButtonPressed();
};
