#pragma once
#include "matches/challenges/CustomRulesSlideViewController.h"
#include "ui/popups/Popup.h"

class Button;
class TextField;

// Shares the rules of the editor under a code, and loads others into it by theirs.
class FriendChallengeRulesPopup : public Popup {
 public:
  static void Open(CustomRulesSlideViewController& panel);

  void Bind(Binder& bind) override;

 private:
  Ref<CustomRulesSlideViewController> rulesSlideViewController;
  Ref<TextField> rulesInputField;
  Ref<Button> enterCodeButton;
  Ref<Object> generateCodeContainer, shareCodeContainer, codeButtons, loadingSpinner, enterSpinner, toast;
  Ref<Text> codeLabel;

  void ShowCode();
  void GenerateRulesCodeButtonPressed() { StartRoutine(Generate()); }
  void EnterButtonPressed() { StartRoutine(Enter()); }
  Routine Generate();
  Routine Enter();
  void ValueChanged();
  void ShareButtonPressed();
  void CopyButtonPressed();
};
