#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/core/Answer.h"
#include "engine/core/Object.h"

class Text;
class TextField;

// The ways to sign in: as a guest, with e-mail and password, or with a Google or Apple account. With
// links="true" it links one of these to the player who is signed in instead.
class AccountOptions : public Component {
 public:
  Event<> succeeded;
  // For all that is asked of the sign-in service: covers the screen until it has said what is wrong, if
  // anything, or until the player goes back.
  static Answer<std::string> Await(const Answer<std::string>& asked);
  static std::string Explain(const std::string& problem);  // in the player's language

  void ForgetMessage();  // the mail that it tells of has come

  void Bind(Binder& bind) override;
  void Awake() override;
  void OnEnable() override { ShowChoices(); }

 private:
  bool links = false;
  std::string provider;  // "google" or "apple", while its names are shown
  Ref<Object> choicesPage, emailPage, namesPage;
  Ref<Object> guestPart, createButton, logInButton, linkButton, resetButton;
  Ref<TextField> emailField, passwordField, nameField;
  Ref<Text> namesTitle, message;
  std::vector<Ref<Object>> nameButtons;  // for the first names known here

  void Show(Object& page);
  void ShowChoices();
  void ShowEmail();
  void ShowGoogle() { StartRoutine(ShowNames("google", "Google")); }
  void ShowApple() { StartRoutine(ShowNames("apple", "Apple")); }
  Routine ShowNames(std::string newProvider, std::string title);

  void GuestPressed();
  void CreatePressed();
  void LogInPressed();
  void ResetPressed();
  void NamePressed(Object& button);
  void NameEntered();
  void Choose(const std::string& name);

  Answer<std::string> Ask();  // to be given to the service; `Answered` takes what it says
  void Answered(const std::string& problem);
  void Tell(const std::string& text, bool isError);
};
