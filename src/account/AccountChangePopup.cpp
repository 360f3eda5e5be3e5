#include "account/AccountChangePopup.h"

#include <algorithm>

#include "account/AccountMails.h"
#include "account/AccountOptions.h"
#include "account/AccountRequests.h"
#include "account/CreateAccountPopup.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "services/Services.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/overlay/LoadingView.h"
#include "ui/popups/BasicPopupController.h"

namespace {

Registered<AccountChangePopup> registered;

constexpr struct {
  const char *title, *text, *button, *done;
} texts[] = {
    {"Change e-mail", "We'll send a link to your new address.", "Save", ""},
    {"Change password", "You'll need it on your other devices, too.", "Save", "Your password is changed."},
    {"Delete account", "Your cards, decks and friends are gone for ever.", "", ""},
    {"Choose a new password", "From now on it alone opens your cards.", "Save", "Your password is changed."},
    {"Ways to sign in", "This one won't open your cards any more.", "Remove", "It is removed."},
    {"Ways to sign in", "First show that it's you.", "Continue", ""},
};

SignIn& Accounts() { return Services::Current().signIn; }

bool HasPassword() {
  const SignInAccount* account = Accounts().Account();
  return account && std::ranges::any_of(account->providers,
                                        [](const SignInProvider& way) { return way.provider == "password"; });
}

}  // namespace

void AccountChangePopup::Open(Change change) {
  CanvasOverlay::Instance()->Open<AccountChangePopup>("Account/AccountChangePopup").change = change;
}

void AccountChangePopup::Reset(const std::string& code) {
  auto* before = World::Current().Find<AccountChangePopup>();  // the mail was tapped twice, or sent again
  const bool isOpen = before && before->IsOpen() && before->change == ForgottenPassword;
  auto& popup =
      isOpen ? *before : CanvasOverlay::Instance()->Open<AccountChangePopup>("Account/AccountChangePopup");
  popup.change = ForgottenPassword;
  popup.code = code;
}

AccountChangePopup& AccountChangePopup::Unlink(const std::string& provider) {
  auto& popup = CanvasOverlay::Instance()->Open<AccountChangePopup>("Account/AccountChangePopup");
  popup.change = Unlinking;
  popup.provider = provider;
  return popup;
}

void AccountChangePopup::Bind(Binder& bind) {
  bind("titleLabel", titleLabel)("textLabel", textLabel);
  bind("emailField", emailField)("newPasswordField", newPasswordField)("passwordField", passwordField);
  bind("saveButton", saveButton)("deleteButton", deleteButton)("message", message);
  bind.Action("ConfirmPressed", [this](Object&) { StartRoutine(Confirm()); });
}

void AccountChangePopup::Opened() {
  titleLabel->Show(texts[change].title);
  textLabel->Show(texts[change].text);
  saveButton->GetInChildren<Localised>()->Show(texts[change].button);
  emailField->object().SetActive(change == Email);
  newPasswordField->object().SetActive(change == Password || change == ForgottenPassword);
  passwordField->object().SetActive(HasPassword() && change != ForgottenPassword);
  saveButton->SetActive(change != Deletion);
  deleteButton->SetActive(change == Deletion);
  Tell("");
}

Routine AccountChangePopup::Confirm() {
  std::optional<LoadingView> loading(std::in_place);  // over all that is asked
  std::string problem = co_await AccountOptions::Await(Prove(passwordField->GetText()));
  // An earlier try may have gone through, and only its answer got lost.
  if (!problem.empty() && change == Password && !loading->IsLeft() &&
      (co_await AccountOptions::Await(Prove(newPasswordField->GetText()))).empty())
    problem.clear();
  if (problem.empty()) problem = co_await AccountOptions::Await(Carry());
  if (problem.empty() && change == ForgottenPassword) {
    const Answer<std::string> proved;  // who is signed in with the old one is signed out now, and told why
    Accounts().IdToken(true, proved);
    co_await loading->For(proved);
  }
  loading.reset();
  Tell(problem);
  if (!problem.empty()) co_return;
  if (change == Email) AccountMails::TellOfMail();
  if (change == Linking) CreateAccountPopup::Open({}, "Add another");
  if (*texts[change].done)
    BasicPopupController::Tell(Localised::Of(texts[change].title), Localised::Of(texts[change].done));
  Close();
}

Answer<std::string> AccountChangePopup::Prove(const std::string& password) {
  const Answer<std::string> proved;
  const SignInAccount* account = Accounts().Account();
  if (change == ForgottenPassword) {
    proved("");  // the code does
  } else if (HasPassword()) {
    Accounts().Reauthenticate(password, proved);
  } else if (account && !account->providers.empty()) {
    const SignInProvider& way = account->providers.front();
    Accounts().ReauthenticateWith(way.provider, way.name, proved);
  } else {
    proved("");  // a guest has nothing to prove it with
  }
  return proved;
}

Answer<std::string> AccountChangePopup::Carry() {
  const Answer<std::string> carried;
  switch (change) {
    case Email:
      Accounts().ChangeEmail(emailField->GetText(), carried);
      break;
    case Password:
      Accounts().ChangePassword(newPasswordField->GetText(), carried);
      break;
    case Deletion:
      Accounts().DeleteAccount(carried);
      break;
    case ForgottenPassword:
      Send<ResetPasswordRequest>(code, newPasswordField->GetText())
          .Then(this, [carried](const auto& request) { carried(request->Problem()); });
      break;
    case Unlinking:
      Accounts().Unlink(provider, carried);
      break;
    case Linking:
      carried("");
  }
  return carried;
}

void AccountChangePopup::Tell(const std::string& problem) {
  message->SetText(problem.empty() ? "" : AccountOptions::Explain(problem));
  message->object().SetActive(!problem.empty());
}
