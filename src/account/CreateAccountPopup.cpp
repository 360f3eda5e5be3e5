#include "account/CreateAccountPopup.h"

#include "account/AccountOptions.h"
#include "account/CustomerManager.h"
#include "account/MultiAccountWarningPopup.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<CreateAccountPopup> registered;
}

void CreateAccountPopup::Open(std::function<void()> linked, const std::string& title) {
  auto& popup = CanvasOverlay::Instance()->Open<CreateAccountPopup>("CreateAccountPopup");
  popup.titleLabel->SetText(Localised::Of(title));
  popup.block = std::move(linked);
  popup.wasGuest = CustomerManager::Instance()->IsGuest();
}

void CreateAccountPopup::Bind(Binder& bind) { bind("titleLabel", titleLabel)("options", options); }

void CreateAccountPopup::Awake() { options->succeeded.Add(this, &CreateAccountPopup::SignedUp); }

void CreateAccountPopup::SignedUp() {
  CustomerManager::Instance()->UpdateCustomerInfo();
  CustomerManager::Instance()->CustomerUpdatedDelegate();
  if (block) block();
  Close();
  if (wasGuest) MultiAccountWarningPopup::AccountMade();
}
