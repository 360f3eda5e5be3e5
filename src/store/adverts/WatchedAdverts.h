#pragma once
#include "account/Unsent.h"
#include "store/adverts/AdvertRequests.h"

// The adverts that the player has seen to their end, until the backend has paid for them:
// Customer::Instance()->Get<WatchedAdverts>(). They stay on the device, as purchases do.
class WatchedAdverts : public Referable {
 public:
  explicit WatchedAdverts(const Customer& player) : watched(player, "_watched_adverts") {}

  Sent<AdvertWatchedRequest> Tell(int channel);
  // Of those that earlier ones have left behind; answers once they are paid. The backend knows one at a time,
  // so this comes before the next one is shown.
  Answer<bool> TellKept();

 private:
  Unsent watched;  // by channel
};
