#pragma once
#include "ui/popups/Popup.h"

class Button;
class Text;
class TextField;

// Where a new player says whose friend they are, for a pack.
class ReferralCodeViewController : public Popup {
 public:
  // With the code of the link that the player came by. Guests are offered an account first.
  static void Open();
  static void Offer();          // as long as the player may enter one
  static void OpenOrExplain();  // why no code can be entered

  void Bind(Binder& bind) override;
  void Awake() override;
  void Opened() override;

 private:
  Ref<TextField> inputField;
  Ref<Button> submitButton;
  Ref<Object> loadingSpinner;
  Ref<Text> hintLabel, messageLabel;

  void InputFieldValueChanged();
  void SubmitButtonPressed();
  void SkipButtonPressed();
  void FlyInto(const Object& button);
  void Tell(const std::string& problem);
};
