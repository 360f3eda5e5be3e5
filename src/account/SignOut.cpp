#include "account/SignOut.h"

#include "account/CustomerManager.h"
#include "app/Localised.h"
#include "ui/popups/BasicPopupController.h"

void SignOut::Ask() { Ask(&CustomerManager::SignOut); }

void SignOut::Ask(void (CustomerManager::*leave)()) {
  CustomerManager* manager = CustomerManager::Instance();
  const bool isGuest = manager->IsGuest();
  const std::string title = Localised::Of("Sign out");
  const std::string text =
      Localised::Of(isGuest ? "Your cards are on this device only." : "Are you sure you want to log out?");
  const auto answer = isGuest ? BasicPopupController::Warn(title, text, "Sign out")
                              : BasicPopupController::Ask(title, text, "Sign out");
  answer.Then(manager, [=](bool yes) {
    if (yes) (manager->*leave)();
  });
}
