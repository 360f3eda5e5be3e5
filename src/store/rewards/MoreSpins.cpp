#include "store/rewards/MoreSpins.h"

#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "store/adverts/AdvertRequests.h"
#include "store/adverts/IAdHandler.h"
#include "store/rewards/SpinnerController.h"

namespace {
Registered<MoreSpins> registered;
}

void MoreSpins::Bind(Binder& bind) {
  bind("adButton", adButton)("adSpinner", adSpinner)("usedLabel", usedLabel);
}

void MoreSpins::Start() {
  IAdHandler& adverts = IAdHandler::Current();
  adverts.AdReady.Add(this, [this] { adButton->object().GetInChildren<Localised>()->Show("Spin again"); });
  adverts.AdCurrencyUpdated.Add(this, [this] {
    AppStaticData::Get().wheelVisit.adWatched = true;
    object().GetInParent<SpinnerController>()->Begin();
  });
  adverts.AdCurrencyUpdateTimedOut.Add(this, &MoreSpins::Show);
}

void MoreSpins::Show() {
  object().SetActive(true);
  adButton->object().SetActive(false);
  usedLabel->SetActive(AppStaticData::Get().wheelVisit.adWatched);
  if (usedLabel->ActiveSelf()) return;
  Send<ChannelStatusRequest>(static_cast<int>(AdPlacement::SPIN)).Then(this, [this](const auto& status) {
    const bool isLeft = status->answer.HasMore();
    usedLabel->SetActive(!isLeft);
    adButton->object().SetActive(isLeft);
    if (isLeft)
      IAdHandler::Current().SetAdButton(*adButton, *adSpinner, AdPlacement::SPIN, "MoreSpinsScreen");
  });
}
