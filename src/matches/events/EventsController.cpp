#include "matches/events/EventsController.h"

#include "app/Backend.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "matches/events/EventFeatureController.h"
#include "matches/events/EventRequests.h"
#include "ui/track/RewardTrack.h"

namespace {
Registered<EventsController> registered;

std::vector<TrackStep> StepsOf(std::vector<LeagueTierDetail> tiers, int64_t score) {
  std::ranges::stable_sort(tiers, {}, &LeagueTierDetail::thresholdScore);
  std::vector<TrackStep> steps;
  for (const LeagueTierDetail& tier : tiers) {
    TrackReward reward{.name = tier.rewardHeading.empty() ? tier.tierName : tier.rewardHeading};
    if (tier.thresholdScore <= score) reward.state = TrackReward::Done;
    for (const char* asset : {"rewardBg", "bg", "bgClaim"}) {
      if (!tier.Asset(asset).empty()) reward.picture = tier.Asset(asset);
    }
    steps.push_back({.threshold = tier.thresholdScore, .rewards = {reward}});
  }
  return steps;
}
}  // namespace

void EventsController::Bind(Binder& bind) {
  bind("eventView", eventView)("rewardsView", rewardsView)("loadingSpinner", loadingSpinner);
  bind("emptyState", emptyState)("tryAgain", tryAgain);
  bind.Action("ReloadData", &EventsController::ReloadData);
}

void EventsController::Start() {
  Backend::Current().answeredLate.Add(this, [this](const std::string& path) {
    if (path.starts_with("leaderboard/claim/")) ReloadData();
  });
  ReloadData();
}

void EventsController::TabBarButtonPressed(int tab) {
  selectedTab = tab;
  eventView->object().SetActive(hasEvent && tab == 0);
  rewardsView->object().SetActive(hasEvent && tab == 1);
}

void EventsController::ReloadData() {
  loadingSpinner->SetActive(true);
  emptyState->SetActive(false);
  tryAgain->SetActive(false);
  const auto tiers = Send<LeagueTiersRequest>(GetEventDetailsRequest::channel);
  Send<GetEventDetailsRequest>().Then(this, [this, tiers](const auto& status) {
    tiers.Then(this, [this, status](const auto& tiers) { Show(*status, *tiers); });
  });
}

void EventsController::Show(const GetEventDetailsRequest& status, const LeagueTiersRequest& tiers) {
  const bool isLoaded = status.succeeded && tiers.succeeded;
  const auto& event = status.eventResponse;
  hasEvent = isLoaded && event;
  loadingSpinner->SetActive(false);
  tryAgain->SetActive(!isLoaded);
  emptyState->SetActive(isLoaded && !event);
  TabBarButtonPressed(selectedTab);
  if (!hasEvent) return;
  eventView->Initialise(*event);
  rewardsView->Show(StepsOf(tiers.answer, event->currentScore), event->currentScore);
}
