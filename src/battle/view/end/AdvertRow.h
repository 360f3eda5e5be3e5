#pragma once
#include "battle/view/end/RewardRow.h"
#include "engine/ui/Button.h"
#include "store/adverts/AdvertRequests.h"
#include "store/adverts/IAdHandler.h"

// Gems for watching an advert after a match, as long as the day allows.
class AdvertRow : public Component {
 public:
  Event<int64_t> capped;  // nothing more today; with the end of the day in seconds since 1970

  // Appears once the backend has said what there is to earn.
  void CheckCustomerCurrencyStatus(AdPlacement channel);

  void Bind(Binder& bind) override;

 private:
  Ref<RewardRow> row;
  Ref<Text> adEarnGemsLabel;
  Ref<Button> adButton;
  Ref<Object> adSpinner, gainedLabel, thanksLabel;
  TQChannelStatus channelStatus;

  void SetGemUI(AdPlacement channel);
  void AdCurrencyUpdated();
};
