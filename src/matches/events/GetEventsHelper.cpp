#include "matches/events/GetEventsHelper.h"

#include "account/Customer.h"
#include "app/InBackground.h"
#include "app/RemoteConfigVariablesManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "matches/events/EventRequests.h"
#include "ui/widgets/Countdown.h"

namespace {
Registered<GetEventsHelper> registered;
}

void GetEventsHelper::Bind(Binder& bind) {
  bind("liveTag", liveTag)("claimTag", claimTag)("timer", timer)("timerText", timerText);
}

void GetEventsHelper::Start() {
  timerText->over.Add(this, [this] {
    timer->SetActive(false);
    liveTag->SetActive(false);
  });
  timerText->askNext.Add(this, &GetEventsHelper::LoadEventData);
  if (Customer* player = Customer::Instance())  // another device may have claimed the reward
    player->possessionsChanged.Add(this, [this] {
      if (claimTag->ActiveSelf()) LoadEventData();
    });
  LoadEventData();
}

void GetEventsHelper::LoadEventData() {
  Send<InBackground<GetEventDetailsRequest>>().Then(this, [this](const auto& request) {
    if (!request->succeeded) return;
    const bool isOffered =
        request->eventResponse && RemoteConfigVariablesManager::GetBoolVariable("eventsEnabled");
    object().SetActive(isOffered);
    if (isOffered) UpdateButtonIcon(*request->eventResponse);
  });
}

void GetEventsHelper::UpdateButtonIcon(const LeagueStatusDetail& event) {
  const bool isLive = event.rules && !event.unclaimedReward;
  claimTag->SetActive(event.unclaimedReward.has_value());
  timer->SetActive(!isLive && !event.unclaimedReward);
  event.unclaimedReward ? timerText->Stop() : timerText->To(isLive ? event.endDate : event.startDate);
  liveTag->SetActive(isLive);  // though this device's clock says that it is over
}
