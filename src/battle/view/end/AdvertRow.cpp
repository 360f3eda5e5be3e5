#include "battle/view/end/AdvertRow.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/audio/Sounds.h"

namespace {
Registered<AdvertRow> registered;
}

void AdvertRow::Bind(Binder& bind) {
  bind("row", row)("gainedLabel", gainedLabel)("adEarnGemsLabel", adEarnGemsLabel)("adButton", adButton)(
      "adSpinner", adSpinner)("thanksLabel", thanksLabel);
}

void AdvertRow::CheckCustomerCurrencyStatus(AdPlacement channel) {
  Send<ChannelStatusRequest>(static_cast<int>(channel)).Then(this, [this, channel](const auto& request) {
    channelStatus = request->answer;
    if (request->succeeded) SetGemUI(channel);
  });
}

void AdvertRow::SetGemUI(AdPlacement channel) {
  const BattleLimit today = channelStatus.Today();
  const bool isCapped = !channelStatus.HasMore();
  object().SetActive(true);
  row->Show(0, today, isCapped);
  gainedLabel->SetActive(false);  // not yet
  adButton->object().SetActive(!isCapped);
  adEarnGemsLabel->object().SetActive(!isCapped);
  if (isCapped) return capped(channelStatus.limit.resetEpoch);
  adEarnGemsLabel->SetText(fmt::format("+{}", channelStatus.adRewardAmountRecieved()));
  IAdHandler& adverts = IAdHandler::Current();
  adverts.AdCurrencyUpdated.Add(this, &AdvertRow::AdCurrencyUpdated);
  adverts.SetAdButton(*adButton, *adSpinner, channel, "");
}

void AdvertRow::AdCurrencyUpdated() {
  const int gems = channelStatus.adRewardAmountRecieved();
  BattleLimit today = channelStatus.Today();
  today.current += gems;
  row->Show(gems, today, false);
  adEarnGemsLabel->object().SetActive(false);
  thanksLabel->SetActive(true);
  StartRoutine(row->Play());
  Sounds::Play("Gem");
}
