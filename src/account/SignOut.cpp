#include "account/SignOut.h"

#include "account/CustomerManager.h"
#include "app/Localised.h"
#include "ui/popups/BasicPopupController.h"

void SignOut::Ask() {
  CustomerManager* manager = CustomerManager::Instance();
  const bool isGuest = manager->IsGuest();
  const char* text = isGuest ? "Your cards are on this device only." : "Are you sure you want to log out?";
  const auto ask = isGuest ? &BasicPopupController::Warn : &BasicPopupController::Ask;
  ask(Localised::Of("Sign out"), Localised::Of(text), "Sign out").Then(manager, [manager](bool yes) {
    if (yes) manager->ClearForLogout();
  });
}
