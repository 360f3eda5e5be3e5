#include "social/referrals/ReferFriendCell.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "social/referrals/ReferralInfoPopup.h"

namespace {
Registered<ReferFriendCell> registered;
}

void ReferFriendCell::Bind(Binder& bind) {
  bind.Action("OpenReferralInfoPrompt", &ReferFriendCell::OpenReferralInfoPrompt);
}

void ReferFriendCell::OpenReferralInfoPrompt() { ReferralInfoPopup::Open(invites); }
