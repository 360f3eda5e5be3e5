#include "social/referrals/ReferralInfoPopup.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<ReferralInfoPopup> registered;
}

void ReferralInfoPopup::Open(std::function<void()> invites) {
  CanvasOverlay::Instance()->Open<ReferralInfoPopup>("Referrals/ReferralInfoPopup").invites =
      std::move(invites);
}

void ReferralInfoPopup::Bind(Binder& bind) {
  bind.Action("InvitePressed", [this](Object&) {
    Close();
    invites();
  });
}
