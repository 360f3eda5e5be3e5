#include "account/CreateAccountPopup.h"

#include "account/AccountOptions.h"
#include "account/CustomerInfoRequest.h"
#include "account/CustomerManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "services/Services.h"

namespace {
Registered<CreateAccountPopup> registered;
}

void CreateAccountPopup::Bind(Binder& bind) {
  Popup::Bind(bind);
  bind("titleLabel", titleLabel)("options", options);
}

void CreateAccountPopup::Awake() { options->succeeded.Add(this, &CreateAccountPopup::SignedUp); }

void CreateAccountPopup::SignedUp() {
  CustomerManager* manager = CustomerManager::Instance();
  if (const SignInAccount* account = manager->firebaseUser(); account && !account->email.empty()) {
    SendRequest<CustomerInfoRequest>(*manager, [email = account->email](CustomerInfoRequest& request) {
      return request.UpdateCustomerInfo(email);
    });
    if (!account->emailVerified) Services::Current().signIn.SendVerification({});
  }
  if (block) block();
  Close();
}
