#pragma once
#include <string>

#include "ui/popups/Popup.h"

class Text;
class TextField;

// Lets the player choose a nickname.
class CreateNickname : public Popup {
 public:
  Event<> nicknameUpdated;  // the backend has accepted it

  bool ValidateNickname(const std::string& text);
  void ClearError() { ShowError(""); }
  virtual void ShowError(const std::string& text);

  void Bind(Binder& bind) override;
  void Opened() override;

 protected:
  Ref<TextField> nicknameInputField;
  Ref<Text> errorLabel;

  virtual void NicknameValueChangeCheck();
  virtual void SavePressed();
};
