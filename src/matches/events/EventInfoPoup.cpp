#include "matches/events/EventInfoPoup.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {
Registered<EventInfoPoup> registered;
}

void EventInfoPoup::Bind(Binder& bind) {
  bind("titleLabel", titleLabel)("abilityLabel", abilityLabel)("informationLabel", informationLabel);
}

void EventInfoPoup::Opened() {
  const CustProfile& profile = Customer::Instance()->custProfile;
  // Not MayEnterReferralCode(): the words stay the same when its days are over.
  const bool isNew = profile.enterReferralCodeEnabled && profile.enterReferralCodeTimestamp != 0;
  titleLabel->SetText(eventDetails.attributes.title);
  abilityLabel->SetText(eventDetails.rules->abilityPlaintextV2);
  informationLabel->SetText(Localised::Of(isNew ? "Events_Intro_Text2" : "Events_Intro_Text1"));
}
