#include "account/AccountOptions.h"

#include "app/AppStaticData.h"
#include "app/LocalisationManager.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Theme.h"
#include "services/Services.h"

namespace {

Registered<AccountOptions> registered;

SignIn& Accounts() { return Services::Current().signIn; }

}  // namespace

void AccountOptions::Bind(Binder& bind) {
  bind.Value("links", links);
  bind("choicesPage", choicesPage)("emailPage", emailPage)("namesPage", namesPage)("pages", pages);
  bind("guestPart", guestPart)("createButton", createButton)("logInButton", logInButton);
  bind("resetButton", resetButton)("spinner", spinner)("message", message);
  bind("emailField", emailField)("passwordField", passwordField)("nameField", nameField);
  bind("namesTitle", namesTitle)("nameButton", nameButtons);
  bind.Action("ShowChoices", &AccountOptions::ShowChoices);
  bind.Action("ShowEmail", &AccountOptions::ShowEmail);
  bind.Action("ShowGoogle", &AccountOptions::ShowGoogle);
  bind.Action("ShowApple", &AccountOptions::ShowApple);
  bind.Action("GuestPressed", &AccountOptions::GuestPressed);
  bind.Action("CreatePressed", &AccountOptions::CreatePressed);
  bind.Action("LogInPressed", &AccountOptions::LogInPressed);
  bind.Action("ResetPressed", &AccountOptions::ResetPressed);
  bind.Action("NamePressed", &AccountOptions::NamePressed);
  bind.Action("NameEntered", &AccountOptions::NameEntered);
}

void AccountOptions::Awake() {
  for (Object* part : {guestPart.Get(), logInButton.Get(), resetButton.Get()}) part->SetActive(!links);
}

void AccountOptions::OnEnable() {
  SetWaiting(false);
  ShowChoices();
}

void AccountOptions::Show(Object& page) {
  for (Object* each : {choicesPage.Get(), emailPage.Get(), namesPage.Get()}) each->SetActive(each == &page);
  ForgetMessage();
}

void AccountOptions::ForgetMessage() { message->object().SetActive(false); }

void AccountOptions::ShowChoices() {
  Show(*choicesPage);
  const std::string& before = AppStaticData::Get().lastPlayer;
  if (!links && !before.empty()) Tell(Localised::Of("You played here as {0}.", before), false);
}

void AccountOptions::ShowEmail() {
  passwordField->Clear();
  Show(*emailPage);
}

void AccountOptions::ShowNames(const std::string& newProvider, const std::string& title) {
  provider = newProvider;
  namesTitle->SetText(title);
  nameField->Clear();
  for (auto& button : nameButtons) button->SetActive(false);
  Show(*namesPage);
  Accounts().NamesAt(provider, [self = Ref(*this), newProvider](const std::vector<std::string>& names) {
    if (!self || self->provider != newProvider) return;
    for (size_t i = 0; i < std::min(names.size(), self->nameButtons.size()); ++i) {
      Object& button = *self->nameButtons[i];
      button.GetInChildren<Text>()->SetText(names[i]);
      button.SetActive(true);
    }
  });
}

// --- What the player chooses ---

void AccountOptions::GuestPressed() { Accounts().AsGuest(Wait()); }

void AccountOptions::CreatePressed() {
  const std::string &email = emailField->GetText(), &password = passwordField->GetText();
  if (links) {
    Accounts().LinkEmail(email, password, Wait());
  } else {
    Accounts().SignUp(email, password, Wait());
  }
}

void AccountOptions::LogInPressed() {
  Accounts().WithEmail(emailField->GetText(), passwordField->GetText(), Wait());
}

void AccountOptions::ResetPressed() {
  SetWaiting(true);
  Accounts().SendPasswordReset(emailField->GetText(), [self = Ref(*this)](const std::string& problem) {
    if (!self) return;
    self->SetWaiting(false);
    if (problem.empty()) {
      self->Tell(Localised::Of("We've sent you an e-mail."), false);
    } else {
      self->Answered(problem);
    }
  });
}

void AccountOptions::NamePressed(Object& button) { Choose(button.GetInChildren<Text>()->GetText()); }
void AccountOptions::NameEntered() { Choose(nameField->GetText()); }

void AccountOptions::Choose(const std::string& name) {
  if (links) {
    Accounts().LinkProvider(provider, name, Wait());
  } else {
    Accounts().WithProvider(provider, name, Wait());
  }
}

// --- The answer ---

std::function<void(const std::string&)> AccountOptions::Wait() {
  SetWaiting(true);
  return [self = Ref(*this)](const std::string& problem) {
    if (!self) return;
    self->SetWaiting(false);
    self->Answered(problem);
  };
}

void AccountOptions::Answered(const std::string& problem) {
  if (problem.empty()) return succeeded();
  Tell(Explain(problem), true);
}

std::string AccountOptions::Explain(const std::string& problem) {
  return LocalisationManager::GetLocalisedText("LK_Firebase_" + problem, problem);
}

void AccountOptions::SetWaiting(bool waiting) {
  pages->takesInput = !waiting;
  pages->opacity = waiting ? 0.5f : 1;
  spinner->SetActive(waiting);
}

void AccountOptions::Tell(const std::string& text, bool isError) {
  message->color = Theme::Get().ColorOf(isError ? ThemeColour("danger") : "good");
  message->SetText(text);
  message->object().SetActive(true);
}
