#include "social/referrals/ReferralInfoPopup.h"

#include "account/CustomerManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "links/ReferralRequests.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<ReferralInfoPopup> registered;
}

void ReferralInfoPopup::Open(std::function<void()> invites) {
  CanvasOverlay::Instance()->Open<ReferralInfoPopup>("Referrals/ReferralInfoPopup").invites =
      std::move(invites);
}

void ReferralInfoPopup::Opened() {
  if (CustomerManager::Instance()->IsGuest()) return;  // who gets one with an account
  Send<ReferralTierStatusRequest>().Then(this, [this](const auto& status) {
    codeLabel->SetText(status->answer.referralCode);
    code->SetActive(!status->answer.referralCode.empty());
  });
}

void ReferralInfoPopup::Bind(Binder& bind) {
  bind("code", code)("codeLabel", codeLabel);
  bind.Action("InvitePressed", [this](Object&) {
    Close();
    invites();
  });
}
