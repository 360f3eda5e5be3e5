#include "account/MultiAccountWarningPopup.h"

#include "account/CustomerManager.h"
#include "app/RemoteConfigVariablesManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "services/Services.h"
#include "ui/images/PlayerPicture.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<MultiAccountWarningPopup> registered;
std::string NewPlayerKey(const std::string& custId) { return "Show_Tutorial_" + custId; }
}  // namespace

std::string MultiAccountWarningPopup::Key() { return Customer::Instance()->custId + "_multi_account"; }

void MultiAccountWarningPopup::AccountMade() {
  Services::Current().preferences.SetInt(Key(), 1);
  Open();
}

void MultiAccountWarningPopup::PlayerMade(const std::string& custId) {
  Services::Current().preferences.SetInt(NewPlayerKey(custId), 1);
}

void MultiAccountWarningPopup::WelcomePlayer() {
  Preferences& device = Services::Current().preferences;
  const std::string key = NewPlayerKey(Customer::Instance()->custId);
  if (!device.Has(key)) return;
  device.Delete(key);
  if (!CustomerManager::Instance()->IsGuest()) AccountMade();
}

void MultiAccountWarningPopup::Remind() {
  if (Services::Current().preferences.Has(Key())) Open();
}

void MultiAccountWarningPopup::Open() {
  if (RemoteConfigVariablesManager::GetBoolVariable("showMultipleAccountWarningPopup"))
    CanvasOverlay::Instance()->Open<MultiAccountWarningPopup>("Onboarding/MultiAccountWarningPopup");
}

void MultiAccountWarningPopup::Bind(Binder& bind) {
  bind.Action("UnderstandButtonPressed", &MultiAccountWarningPopup::UnderstandButtonPressed);
}

void MultiAccountWarningPopup::Opened() {
  if (auto* picture = object().GetInChildren<PlayerPicture>())
    picture->ShowPlayer(Customer::Instance()->custId);
}

void MultiAccountWarningPopup::UnderstandButtonPressed() {
  Services::Current().preferences.Delete(Key());
  Close();
}
