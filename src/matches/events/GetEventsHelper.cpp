#include "matches/events/GetEventsHelper.h"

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
  liveTag->SetActive(isLive);
  timer->SetActive(!isLive && !event.unclaimedReward);
  if (event.unclaimedReward) return timerText->Stop();
  timerText->over.Clear();
  timerText->over.Add(this, [this] {
    timer->SetActive(false);
    liveTag->SetActive(false);
    After(Countdown::pause, [this] { LoadEventData(); });
  });
  timerText->To(isLive ? event.endDate : event.startDate);
}
