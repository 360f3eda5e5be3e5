#pragma once
#include <string>

#include "engine/core/Answer.h"
#include "ui/popups/Popup.h"

class Localised;
class Text;
class TextField;

// Changes the e-mail address or the password, or deletes the account, once the player has proved who they
// are: with the present password, or with the code of a mail. The same for the ways to sign in.
class AccountChangePopup : public Popup {
 public:
  enum Change { Email, Password, Deletion, ForgottenPassword, Unlinking, Linking };
  static void Open(Change change);
  static void Reset(const std::string& code);  // of the mail to who has forgotten the password
  static AccountChangePopup& Unlink(const std::string& provider);
  bool DeletesAccount() const { return change == Deletion; }

  void Bind(Binder& bind) override;
  void Opened() override;

 private:
  Change change = Email;
  std::string code, provider;
  Ref<Localised> titleLabel, textLabel;
  Ref<TextField> emailField, newPasswordField, passwordField;
  Ref<Object> saveButton, deleteButton;
  Ref<Text> message;

  Routine Confirm();
  Answer<std::string> Prove(const std::string& password);
  Answer<std::string> Carry();  // both answer with what is wrong, if anything
  void Tell(const std::string& problem);
};
