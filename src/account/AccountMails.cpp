#include "account/AccountMails.h"

#include <algorithm>

#include "account/AccountChangePopup.h"
#include "account/AccountOptions.h"
#include "account/AccountRequests.h"
#include "account/CustomerManager.h"
#include "app/Localised.h"
#include "engine/core/World.h"
#include "services/Services.h"
#include "ui/popups/BasicPopupController.h"

namespace {

SignIn& Accounts() { return Services::Current().signIn; }

void Tell(const std::string& problem, const char* done) {
  BasicPopupController::Tell(Localised::Of("E-mail address"),
                             problem.empty() ? Localised::Of(done) : AccountOptions::Explain(problem));
}

void Confirm(const std::string& code) {
  const Answer<std::string> confirmed;
  Send<VerifyEmailRequest>(code).Then(CustomerManager::Instance(),
                                      [confirmed](const auto& request) { confirmed(request->Problem()); });
  AccountOptions::Await(confirmed).Then(CustomerManager::Instance(), [](const std::string& problem) {
    Tell(problem, "Your e-mail address is confirmed.");
    AccountMails::Check();
  });
}

constexpr struct {
  std::string_view path;
  void (*open)(const std::string& code);
} links[] = {{"identity/verifyEmail/", Confirm}, {"identity/resetPassword/", &AccountChangePopup::Reset}};

}  // namespace

bool AccountMails::AreOpen(const Customer& player) {
  const SignInAccount* account = Accounts().Account();
  return account && !account->email.empty() && (player.custProfile.changed_email || !account->emailVerified);
}

bool AccountMails::AreAnswered(const Customer& player) {
  const SignInAccount* account = Accounts().Account();
  const auto isVouchedFor = [](const SignInProvider& way) { return way.provider != "password"; };
  return account && !player.custProfile.changed_email &&
         (account->emailVerified || std::ranges::any_of(account->providers, isVouchedFor));
}

void AccountMails::Check() {
  const Customer* player = Customer::Instance();
  if (player && AreOpen(*player)) Answered();
}

void AccountMails::Answered() {
  const SignInAccount* account = Accounts().Account();
  if (!account) return;
  Accounts().Reload([before = account->email](const std::string& problem) {
    CustomerManager* manager = CustomerManager::Instance();
    if (!manager || !manager->customer || !problem.empty()) return;
    if (manager->firebaseUser()->email != before) manager->UpdateCustomerInfo();
    manager->CustomerUpdatedDelegate();
  });
}

void AccountMails::SendVerification() {
  const Answer<std::string> sent;
  Accounts().SendVerification(sent);
  AccountOptions::Await(sent).Then(CustomerManager::Instance(), [](const std::string& problem) {
    problem.empty() ? TellOfMail() : Tell(problem, "");
  });
}

void AccountMails::TellOfMail() { Tell("", "We've sent you an e-mail."); }

std::function<void()> AccountMails::ActionOf(const std::string& address) {
  for (const auto& [path, open] : links) {
    const std::string start = Services::Current().network->Address().append(path);
    if (!address.starts_with(start)) continue;
    return [open, code = address.substr(start.size(), address.find('?') - start.size())] {
      if (auto* options = World::Current().Find<AccountOptions>()) options->ForgetMessage();
      open(code);
    };
  }
  return {};
}
