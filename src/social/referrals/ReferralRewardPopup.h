#pragma once
#include "links/ReferralRequests.h"
#include "ui/popups/Popup.h"

class AvatarHelper;
class Button;
class Text;

// A friend has come with the player's code, and brings a pack.
class ReferralRewardPopup : public Popup {
 public:
  static void Open(const ReferralTierStatus::Friend& newcomer);
  void Bind(Binder& bind) override;

 private:
  ReferralTierStatus::Friend newcomer;
  Ref<AvatarHelper> avatar;
  Ref<Text> textLabel;
  Ref<Button> claimButton;

  void ClaimReferralRewardFromAlert();
};
