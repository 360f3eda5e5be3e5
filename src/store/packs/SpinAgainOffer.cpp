#include "store/packs/SpinAgainOffer.h"

#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "store/adverts/AdvertRequests.h"
#include "store/adverts/IAdHandler.h"
#include "store/packs/OpenPackData.h"
#include "store/rewards/RewardChannels.h"

namespace {
Registered<SpinAgainOffer> registered;
}

void SpinAgainOffer::Bind(Binder& bind) { bind("spinAgainButton", spinAgainButton)("adSpinner", adSpinner); }

void SpinAgainOffer::Start() {
  if (!OpenPackData::Get().openingRegularSpin ||
      !RemoteConfigVariablesManager::GetBoolVariable("openPackSpinAgain"))
    return;
  // No advert without a reward, as there are only so many a day, and none for what can be had without.
  Send<ChannelStatusRequest>(static_cast<int>(AdPlacement::SPIN)).Then(this, [this](const auto& status) {
    const int free = Customer::Instance()->Get<RewardChannels>().SpinsReady();
    if (status->answer.HasMore() && free == 0) Offer();
  });
}

void SpinAgainOffer::Offer() {
  spinAgainButton->object().SetActive(true);
  IAdHandler& adverts = IAdHandler::Current();
  adverts.AdReady.Add(this, [this] {
    if (RemoteConfigVariablesManager::GetBoolVariable("adSpinAgain"))
      spinAgainButton->object().GetInChildren<Localised>()->Show("SPIN AGAIN");
  });
  adverts.AdCurrencyUpdated.Add(this, [] {
    AppStaticData::Get().wheelVisit.adWatched = true;
    OpenPackData::Close();
  });
  adverts.SetAdButton(*spinAgainButton, *adSpinner, AdPlacement::SPIN, "SpinRewardScreen");
}
