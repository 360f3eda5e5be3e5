#include "store/adverts/WatchedAdverts.h"

#include "account/CustomerManager.h"

Sent<AdvertWatchedRequest> WatchedAdverts::Tell(int channel) {
  const std::string id = std::to_string(channel);
  watched.Keep(id, true);
  const auto told = Send<AdvertWatchedRequest>(channel);
  told.Then(this, [this, id](const auto& request) {
    if (request->HasAnswer()) watched.Forget(id);
  });
  return told;
}

Answer<bool> WatchedAdverts::TellKept() {
  const Answer<bool> paid;
  const auto open = watched.All();
  if (open.empty()) paid(true);
  for (const auto& [channel, isWatched] : open)
    Tell(std::stoi(channel)).Then(this, [this, paid](const auto&) {
      CustomerManager::Instance()->UpdateCustomerCurrency();
      if (watched.All().empty()) paid(true);
    });
  return paid;
}
