#include "matches/events/EventRequests.h"

#include "account/Customer.h"
#include "app/Backend.h"

void GetEventDetailsRequest::Succeeded() {
  Backend::Current().Settle("leaderboard/claim/");
  if (answer.empty()) return;
  LeagueStatusDetail event = answer.front();
  const bool isLive = event.endDate > 0 && event.rules;
  if (!isLive && !event.unclaimedReward) {
    if (event.startDate <= 0 || event.title.empty()) return;
    event.startDate /= 1000;  // of an event to come it is sent in milliseconds
  }
  if (Customer* player = Customer::Instance(); player && isLive)
    player->currentEventScore = event.currentScore;
  eventResponse = std::move(event);
}
