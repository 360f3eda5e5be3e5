#include "account/CreateAccountPopup.h"

#include "account/AccountOptions.h"
#include "account/CustomerManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {
Registered<CreateAccountPopup> registered;
}

void CreateAccountPopup::Bind(Binder& bind) { bind("titleLabel", titleLabel)("options", options); }

void CreateAccountPopup::Awake() { options->succeeded.Add(this, &CreateAccountPopup::SignedUp); }

void CreateAccountPopup::SignedUp() {
  CustomerManager::Instance()->UpdateCustomerInfo();
  if (block) block();
  Close();
}
