#pragma once
#include "app/BackendRequest.h"
#include "battle/requests/BattleResponses.h"

// What adverts on a channel bring, and how much of it the day still allows.
struct TQChannelStatus {
  struct Limit {
    int64_t resetEpoch = 0;  // in seconds since 1970
    OrderedMap<std::string, BattleLimit> currency;
    template <class V>
    void Members(V&& v) {
      v("resetEpoch", resetEpoch);
      v("currency", currency);
    }
  } limit;
  BattleRewards reward;

  // Of the one currency that a channel pays.
  BattleLimit Today() const {
    return limit.currency.empty() ? BattleLimit() : limit.currency.begin()->second;
  }
  bool HasMore() const { return Today().current < Today().max; }
  int adRewardAmountRecieved() const { return reward.currency.empty() ? 0 : reward.currency.begin()->second; }

  template <class V>
  void Members(V&& v) {
    v("limit", limit);
    v("reward", reward);
  }
};

struct ChannelStatusRequest : BackendRequest<TQChannelStatus> {
  explicit ChannelStatusRequest(int channel)
      : BackendRequest(WebRequest::Get("pavixChannel/status/{}", channel)) {}
};

// How many adverts the player has seen today, and how long it is until the next one pays.
struct VideoRewardStatus {
  int64_t waitTime = 0;
  int number = 0, nextNumber = 0;
  template <class V>
  void Members(V&& v) {
    v("waitTime", waitTime);
    v("number", number);
    v("nextNumber", nextNumber);
  }
};

struct VideoRewardsStatusRequest : BackendRequest<VideoRewardStatus> {
  VideoRewardsStatusRequest() : BackendRequest(WebRequest::Get("pavix/status")) {}
};

// Before an advert that pays is shown: it must stay for so many seconds.
struct AdvertLength {
  int seconds = 0;
  template <class V>
  void Members(V&& v) {
    v("seconds", seconds);
  }
};
struct ShowAdvertRequest : BackendRequest<AdvertLength> {
  explicit ShowAdvertRequest(int channel)
      : BackendRequest(WebRequest::Post("pavixChannel/show/{}", channel)) {}
};

// Says that the player has seen an advert to its end, in place of the network that would have shown it.
struct AdvertWatchedRequest : BackendRequest<> {
  explicit AdvertWatchedRequest(int channel)
      : BackendRequest(WebRequest::Post("pavixChannel/watched/{}", channel)) {
    goesOn = true;
  }
};
