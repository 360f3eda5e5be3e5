#include "account/MultiAccountWarningPopup.h"

#include "account/Customer.h"
#include "app/RemoteConfigVariablesManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "services/Services.h"
#include "ui/images/PlayerPicture.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<MultiAccountWarningPopup> registered;
}

std::string MultiAccountWarningPopup::Key() { return Customer::Instance()->custId + "_multi_account"; }

void MultiAccountWarningPopup::AccountMade() {
  Services::Current().preferences.SetInt(Key(), 1);
  Open();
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
