#include "social/referrals/ReferralRewardPopup.h"

#include "app/InBackground.h"
#include "app/Localised.h"
#include "app/ShownName.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "social/alerts/AlertsManager.h"
#include "social/avatars/AvatarHelper.h"
#include "social/friends/FriendRequests.h"
#include "social/referrals/InviteViewController.h"
#include "social/referrals/ReferralRewardRequests.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/overlay/LoadingView.h"

namespace {

Registered<ReferralRewardPopup> registered;

void MarkAsRead(const std::string& custId) {
  const auto& inbox = Customer::Instance()->Get<AlertsManager>();
  const auto alerts = inbox.alerts;  // which follows each change
  for (const auto& [id, alert] : alerts)
    if (alert.type == RWAlert::ReferralUsed && alert.custId == custId && !alert.read) inbox.MarkAsRead({id});
}

}  // namespace

void ReferralRewardPopup::Open(const ReferralTierStatus::Friend& newcomer) {
  auto& popup = CanvasOverlay::Instance()->Open<ReferralRewardPopup>("Referrals/ReferralRewardPopup");
  popup.newcomer = newcomer;
  popup.avatar->LoadAvatarForUser(newcomer.custId);
  const std::string name = ShownName(newcomer.nickname);
  popup.textLabel->SetText(Localised::Of("{0} plays, too. This pack is for you!", name));
}

void ReferralRewardPopup::Bind(Binder& bind) {
  bind("avatar", avatar)("textLabel", textLabel)("claimButton", claimButton);
  bind.Action("ClaimReferralRewardFromAlert", &ReferralRewardPopup::ClaimReferralRewardFromAlert);
}

// They become friends by it.
void ReferralRewardPopup::ClaimReferralRewardFromAlert() {
  claimButton->SetInteractable(false);
  Send<ReferralClaimRequest>(newcomer.custId)
      .Then(this, [this, loading = LoadingView()](const auto& request) {
        constexpr int claimedBefore = 209;
        const bool claimed = request->succeeded || request->error.code == claimedBefore;
        claimButton->SetInteractable(!claimed);
        if (!claimed) return;
        MarkAsRead(newcomer.custId);
        if (request->succeeded) {
          Send<InBackground<AddFriendRequest>>(newcomer.custId, "");  // who may have left meanwhile
          InviteViewController::OpenPack(request->answer);
        }
        Close();
      });
}
