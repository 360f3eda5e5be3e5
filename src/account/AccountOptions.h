#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/core/Object.h"

class CanvasGroup;
class Text;
class TextField;

// The ways to sign in: as a guest, with e-mail and password, or with a Google or Apple account. With
// links="true" it links one of these to the player who is signed in instead.
class AccountOptions : public Component {
 public:
  Event<> succeeded;
  // Why the sign-in service has refused something, in the player's language.
  static std::string Explain(const std::string& problem);

  void ForgetMessage();  // the mail that it tells of has come

  void Bind(Binder& bind) override;
  void Awake() override;
  void OnEnable() override;

 private:
  bool links = false;
  std::string provider;  // "google" or "apple", while its names are shown
  Ref<Object> choicesPage, emailPage, namesPage;
  Ref<Object> guestPart, createButton, logInButton, resetButton, spinner;
  Ref<CanvasGroup> pages;
  Ref<TextField> emailField, passwordField, nameField;
  Ref<Text> namesTitle, message;
  std::vector<Ref<Object>> nameButtons;  // for the first names known here

  void Show(Object& page);
  void ShowChoices();
  void ShowEmail();
  void ShowGoogle() { ShowNames("google", "Google"); }
  void ShowApple() { ShowNames("apple", "Apple"); }
  void ShowNames(const std::string& newProvider, const std::string& title);

  void GuestPressed();
  void CreatePressed();
  void LogInPressed();
  void ResetPressed();
  void NamePressed(Object& button);
  void NameEntered();
  void Choose(const std::string& name);

  // Blocks the pages until the answer, which `Answered` takes.
  std::function<void(const std::string&)> Wait();
  void Answered(const std::string& problem);
  void SetWaiting(bool waiting);
  void Tell(const std::string& text, bool isError);
};
