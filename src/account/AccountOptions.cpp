#include "account/AccountOptions.h"

#include "app/AppStaticData.h"
#include "app/LocalisationManager.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/data/Unicode.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Theme.h"
#include "services/Services.h"
#include "ui/overlay/LoadingView.h"

namespace {

Registered<AccountOptions> registered;

SignIn& Accounts() { return Services::Current().signIn; }

Routine Cover(Answer<std::string> asked, Answer<std::string> answered) {
  std::optional<LoadingView> loading(std::in_place);
  co_await loading->For(asked);
  loading.reset();
  answered(asked.Ready() ? asked.Value() : "The server can't be reached.");  // the player has gone back
}

}  // namespace

void AccountOptions::Bind(Binder& bind) {
  bind.Value("links", links);
  bind("choicesPage", choicesPage)("emailPage", emailPage)("namesPage", namesPage);
  bind("guestPart", guestPart)("createButton", createButton)("logInButton", logInButton);
  bind("linkButton", linkButton)("resetButton", resetButton)("message", message);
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
  for (const auto& part : {guestPart, logInButton, createButton, resetButton}) part->SetActive(!links);
  linkButton->SetActive(links);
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

// With those that were made on this device, if it can be told which.
Routine AccountOptions::ShowNames(std::string newProvider, std::string title) {
  const Answer<std::vector<std::string>> known;
  Accounts().NamesAt(newProvider, known);
  std::optional<LoadingView> loading(std::in_place);
  co_await loading->For(known);
  loading.reset();
  const std::vector<std::string> names = known.Ready() ? known.Value() : std::vector<std::string>();
  for (size_t i = 0; i < nameButtons.size(); ++i) {
    nameButtons[i]->SetActive(i < names.size());
    if (i < names.size()) nameButtons[i]->GetInChildren<Text>()->SetText(names[i]);
  }
  provider = newProvider;
  namesTitle->SetText(title);
  nameField->Clear();
  Show(*namesPage);
}

// --- What the player chooses ---

void AccountOptions::GuestPressed() { Accounts().AsGuest(Ask()); }

void AccountOptions::CreatePressed() {
  const std::string &email = emailField->GetText(), &password = passwordField->GetText();
  if (links) {
    Accounts().LinkEmail(email, password, Ask());
  } else {
    Accounts().SignUp(email, password, Ask());
  }
}

void AccountOptions::LogInPressed() {
  Accounts().WithEmail(emailField->GetText(), passwordField->GetText(), Ask());
}

void AccountOptions::ResetPressed() {
  const Answer<std::string> sent;
  Accounts().SendPasswordReset(emailField->GetText(), sent);
  Await(sent).Then(this, [this](const std::string& problem) {
    problem.empty() ? Tell(Localised::Of("We've sent you an e-mail."), false) : Answered(problem);
  });
}

void AccountOptions::NamePressed(Object& button) { Choose(button.GetInChildren<Text>()->GetText()); }
void AccountOptions::NameEntered() { Choose(std::string(Trimmed(nameField->GetText()))); }

void AccountOptions::Choose(const std::string& name) {
  if (links) {
    Accounts().LinkProvider(provider, name, Ask());
  } else {
    Accounts().WithProvider(provider, name, Ask());
  }
}

// --- The answer ---

Answer<std::string> AccountOptions::Await(const Answer<std::string>& asked) {
  const Answer<std::string> answered;
  CanvasOverlay::Instance()->StartRoutine(Cover(asked, answered));
  return answered;
}

Answer<std::string> AccountOptions::Ask() {
  const Answer<std::string> asked;
  Await(asked).Then(this, [this](const std::string& problem) { Answered(problem); });
  return asked;
}

void AccountOptions::Answered(const std::string& problem) {
  if (problem.empty()) return succeeded();
  Tell(Explain(problem), true);
}

std::string AccountOptions::Explain(const std::string& problem) {
  return LocalisationManager::GetLocalisedText("LK_Firebase_" + problem, problem);
}

void AccountOptions::Tell(const std::string& text, bool isError) {
  message->color = Theme::Get().ColorOf(isError ? ThemeColour("danger") : "good");
  message->SetText(text);
  message->object().SetActive(true);
}
