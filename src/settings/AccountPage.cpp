#include "settings/AccountPage.h"

#include <algorithm>

#include "account/AccountChangePopup.h"
#include "account/AccountMails.h"
#include "account/CreateAccountPopup.h"
#include "account/CustomerManager.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"
#include "services/Services.h"

namespace {

Registered<AccountPage> registered;

struct State {
  const char* text;
  ThemeColour color;
};

State StateOf(const SignInAccount& account, bool hasPassword) {
  if (account.isAnonymous) return {"Your cards are on this device only.", "danger"};
  if (Customer::Instance() && Customer::Instance()->custProfile.changed_email)
    return {"Your new address waits to be confirmed.", "danger"};
  if (!hasPassword) return {"With an e-mail address, your cards are with you on every device.", "info"};
  if (!account.emailVerified) return {"Your address isn't confirmed yet.", "danger"};
  return {"Your cards are with you on every device.", "good"};
}

}  // namespace

void AccountPage::Bind(Binder& bind) {
  bind("accountLabel", accountLabel)("stateLabel", stateLabel);
  bind("addEmailButton", addEmailButton)("confirmButton", confirmButton);
  bind("emailRow", emailRow)("passwordRow", passwordRow);
  bind("waysCard", waysCard)("ways", ways)("addRow", addRow);
  bind.Action("AddPressed", [](Object&) {
    CustomerManager::Instance()->IsGuest() ? CreateAccountPopup::Open()
                                           : AccountChangePopup::Open(AccountChangePopup::Linking);
  });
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
  const State state = StateOf(*account, hasPassword);
  stateLabel->SetText(Localised::Of(state.text));
  stateLabel->color = Theme::Get().ColorOf(state.color);
  const Customer* player = Customer::Instance();
  addEmailButton->SetActive(!hasPassword);
  confirmButton->SetActive(player && hasPassword && AccountMails::AreOpen(*player));
  emailRow->SetActive(hasPassword);
  passwordRow->SetActive(hasPassword);
  ShowWays(*account);
}

// The last one can't be taken away: nothing else would open the account.
void AccountPage::ShowWays(const SignInAccount& account) {
  static const std::map<std::string, const char*> icons = {
      {"google", "Icons/Google"}, {"apple", "Icons/Apple"}, {"password", "Icons/Mail"}};
  waysCard->SetActive(!account.isAnonymous);
  ways->DestroyChildren();
  for (const SignInProvider& way : account.providers) {
    Object& row = Templates::Create("Settings/SignInWay", *ways);
    row.Find("nameLabel")->Get<Text>()->SetText(way.name);
    if (const auto icon = icons.find(way.provider); icon != icons.end())
      row.Find("icon")->Get<Image>()->SetSprite(icon->second);
    row.Find("removeButton")->SetActive(account.providers.size() > 1);
    row.Find("removeButton")->Get<Button>()->clicked.Add(this, [this, provider = way.provider] {
      AccountChangePopup::Unlink(provider).closed.Add(this, &AccountPage::ShowAccount);
    });
  }
  addRow->SetActive(account.providers.size() < icons.size());
}
