#include "store/packs/SpinAgainOffer.h"

#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "store/adverts/IAdHandler.h"
#include "store/packs/OpenPackData.h"

namespace {
Registered<SpinAgainOffer> registered;
}

void SpinAgainOffer::Bind(Binder& bind) {
  bind("continueButton", continueButton)("spinAgainButton", spinAgainButton)("adSpinner", adSpinner);
}

void SpinAgainOffer::Start() {
  if (!OpenPackData::Get().openingRegularSpin ||
      !RemoteConfigVariablesManager::GetBoolVariable("openPackSpinAgain"))
    return;
  spinAgainButton->object().SetActive(true);
  IAdHandler& adverts = IAdHandler::Current();
  adverts.AdReady.Add(this, [this] {
    if (RemoteConfigVariablesManager::GetBoolVariable("adSpinAgain"))
      spinAgainButton->object().GetInChildren<Localised>()->Show("SPIN AGAIN");
  });
  adverts.AdWatched.Add(this, [this] { continueButton->SetInteractable(false); });  // the spin is on its way
  adverts.AdCurrencyUpdateTimedOut.Add(this, [this] { continueButton->SetInteractable(true); });
  adverts.AdCurrencyUpdated.Add(this, [] { OpenPackData::Close(); });
  adverts.SetAdButton(*spinAgainButton, *adSpinner, AdPlacement::SPIN, "SpinRewardScreen");
}
