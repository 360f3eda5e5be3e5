#include "matches/events/EventRewardView.h"

#include "app/AnalyticsManager.h"
#include "app/Localised.h"
#include "app/Numbers.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "matches/events/EventRequests.h"
#include "matches/events/EventsController.h"
#include "store/packs/OpenPackData.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {
Registered<EventRewardView> registered;
}

void EventRewardView::Bind(Binder& bind) {
  bind("rewardTitleLabel", rewardTitleLabel)("pointsText", pointsText)("rewardImage", image);
  bind.Action("ClaimReward", &EventRewardView::ClaimReward);
}

void EventRewardView::Initialise(const LeagueStatusDetail& event) {
  eventDetail = event;
  const LeagueStatusTier& reward = *event.unclaimedReward;
  rewardTitleLabel->SetText(event.attributes.title);
  pointsText->SetText(Localised::Of("[NUMBER] points", Numbers::Grouped(reward.threshold)));
  ImageManager::LoadImageForKey(reward.Asset("bgClaim"), image);
}

void EventRewardView::ClaimReward() {
  LeagueClaimRequest::ClaimAndOpen(this, GetEventDetailsRequest::channel, [this](bool opens) {
    if (!opens) return object().GetInParent<EventsController>()->ReloadData();
    AnalyticsManager::SendGenericAnalyticsEvent(
        "event_reward_claimed", {{"event_title", eventDetail.attributes.title},
                                 {"event_reward_tier", eventDetail.unclaimedReward->tierName}});
    OpenPackData::Get().closed = [reward = *eventDetail.unclaimedReward] {
      AnalyticsManager::SendGenericAnalyticsEvent("event_pack_open_finished",
                                                  {{"event_tier_name", reward.tierName},
                                                   {"event_tier_number", reward.tier},
                                                   {"event_tier_threshold", reward.threshold}});
    };
  });
}
