#include "matches/events/EventsController.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "matches/events/EventFeatureController.h"
#include "matches/events/EventRequests.h"
#include "matches/events/EventRewardsController.h"

namespace {
Registered<EventsController> registered;
}

void EventsController::Bind(Binder& bind) {
  bind("eventView", eventView)("rewardsView", rewardsView)("loadingSpinner", loadingSpinner);
  bind("emptyState", emptyState);
}

void EventsController::TabBarButtonPressed(int tab) {
  selectedTab = tab;
  eventView->object().SetActive(hasEvent && tab == 0);
  rewardsView->object().SetActive(hasEvent && tab == 1);
}

void EventsController::ReloadData() {
  loadingSpinner->SetActive(true);
  emptyState->SetActive(false);
  Send<GetEventDetailsRequest>().Then(this, [this](const auto& request) {
    loadingSpinner->SetActive(false);
    const auto& event = request->eventResponse;
    hasEvent = event.has_value();
    emptyState->SetActive(!hasEvent);
    TabBarButtonPressed(selectedTab);
    if (!hasEvent) return;
    eventView->Initialise(*event);
    Send<LeagueTiersRequest>(GetEventDetailsRequest::channel).Then(this, [this, event](const auto& tiers) {
      if (tiers->succeeded) rewardsView->Initialise(tiers->answer, event->currentScore);
    });
  });
}
