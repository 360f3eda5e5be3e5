#pragma once
#include "app/RWErrorResponse.h"
#include "engine/core/Singleton.h"
#include "engine/ui/Button.h"
#include "store/adverts/IAdHandler.h"

// No network's adverts can be had, so the game praises itself for a few seconds. The backend pays for that as
// it would for any other advert.
class HouseAdHandler : public Singleton<HouseAdHandler>, public IAdHandler {
 public:
  void SetAdButton(Button& button, Object& loadingSpinner, AdPlacement channelToPlay,
                   const std::string& adView) override;
  void RemoveAdButton() override;
  void ShowRewardedAd() override;
  void ShowInterstitialAd() override;

 private:
  Ref<Button> playAdButton;
  Ref<Object> loadingSpinner;
  AdPlacement channelToPlay = AdPlacement::GAME_WON;
  std::string adView;

  Routine PlayRewarded(AdPlacement channel);
  void Rewarded(AdPlacement channel);
  Routine WaitForReward(AdPlacement channel);
  void Failed(AdPlacement channel, const RWErrorResponse& error);
};
