#include "settings/AccountPage.h"

#include <algorithm>

#include "account/AccountChangePopup.h"
#include "account/AccountMails.h"
#include "account/CustomerManager.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"
#include "services/Services.h"

namespace {

Registered<AccountPage> registered;

struct State {
  const char* text;
  ThemeColour color;
};

State StateOf(const SignInAccount& account) {
  if (account.isAnonymous) return {"Your cards are on this device only.", "danger"};
  if (Customer::Instance() && Customer::Instance()->custProfile.changed_email)
    return {"Your new address waits to be confirmed.", "danger"};
  if (account.email.empty() || account.emailVerified)
    return {"Your cards are with you on every device.", "good"};
  return {"Your address isn't confirmed yet.", "danger"};
}

}  // namespace

void AccountPage::Bind(Binder& bind) {
  bind("accountLabel", accountLabel)("stateLabel", stateLabel)("confirmButton", confirmButton);
  bind("emailRow", emailRow)("passwordRow", passwordRow);
  bind.Action("ConfirmPressed", [](Object&) { AccountMails::SendVerification(); });
  bind.Action("EmailPressed", [](Object&) { AccountChangePopup::Open(AccountChangePopup::Email); });
  bind.Action("PasswordPressed", [](Object&) { AccountChangePopup::Open(AccountChangePopup::Password); });
  bind.Action("DeletePressed", [](Object&) { AccountChangePopup::Open(AccountChangePopup::Deletion); });
}

void AccountPage::OnEnable() {
  CustomerManager::Instance()->CustomerUpdatedDelegate.RemoveOwner(this);
  CustomerManager::Instance()->CustomerUpdatedDelegate.Add(this, &AccountPage::ShowAccount);
  ShowAccount();
}

void AccountPage::ShowAccount() {
  const SignInAccount* account = CustomerManager::Instance()->firebaseUser();
  if (!account) return;
  const bool hasPassword = std::ranges::any_of(
      account->providers, [](const SignInProvider& way) { return way.provider == "password"; });
  std::string name = account->email;
  if (name.empty()) name = account->providers.empty() ? Localised::Of("Guest") : account->providers[0].name;
  accountLabel->SetText(name);
  const State state = StateOf(*account);
  stateLabel->SetText(Localised::Of(state.text));
  stateLabel->color = Theme::Get().ColorOf(state.color);
  const Customer* player = Customer::Instance();
  confirmButton->SetActive(player && hasPassword && !AccountMails::AreAnswered(*player));
  emailRow->SetActive(hasPassword);
  passwordRow->SetActive(hasPassword);
}
