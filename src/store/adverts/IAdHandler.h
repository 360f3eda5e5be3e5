#pragma once
#include <string>

#include "engine/core/Event.h"

class Button;
class Object;

// What pays on a channel.
enum class AdPlacement : int { GAME_WON = 10, GAME_LOST = 20, SPIN = 30, TRADE = 40 };

// Adverts, whoever shows them. A screen that offers one lends its button:
//
//   IAdHandler& adverts = IAdHandler::Current();
//   adverts.AdCurrencyUpdated.Add(this, &Wheel::SpinAgain);
//   adverts.SetAdButton(*adButton, *loadingSpinner, AdPlacement::SPIN, "MoreSpinsScreen");
class IAdHandler {
 public:
  static IAdHandler& Current();
  virtual ~IAdHandler() = default;

  // Only the last button plays. `adView` names the screen for the analytics.
  virtual void SetAdButton(Button& button, Object& loadingSpinner, AdPlacement channelToPlay,
                           const std::string& adView) = 0;
  virtual void RemoveAdButton() = 0;
  virtual void ShowRewardedAd() = 0;
  virtual void ShowInterstitialAd() = 0;  // pays nothing

  Event<> AdReady;  // the button can be pressed
  Event<> AdWatchStarted;
  Event<> AdWatchFailed;             // the backend doesn't pay for it
  Event<> AdWatched;                 // to its end: the reward is on its way
  Event<> AdCurrencyUpdated;         // and there
  Event<> AdCurrencyUpdateTimedOut;  // or later than anyone waits
  Event<> InterstitialAdOpened, InterstitialAdClosed;
};
