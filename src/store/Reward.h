#pragma once
#include "engine/data/Records.h"

// What the player was given.
struct Reward {
  OrderedMap<std::string, std::vector<int64_t>> pack;  // ids of the packs, by their model
  OrderedMap<std::string, int> currency;               // amounts by currency id
  OrderedMap<std::string, std::vector<int64_t>> card;  // by card model
  int64_t count = 0, index = 0;                        // of a wheel: its segments, and where it stops
  std::string source;                                  // what it was given for

  template <class V>
  void Members(V&& v) {
    v("pack", pack);
    v("currency", currency);
    v("card", card);
    v("count", count);
    v("index", index);
    v("source", source);
  }
};

// The same from a channel that gives again. Times are in epoch milliseconds.
struct RewardResponse {
  Reward reward;
  int64_t nextReward = 0, totalPeriod = 0;
  int64_t number = 0;  // the claim's place in the channel's sequence

  template <class V>
  void Members(V&& v) {
    v("reward", reward);
    v("nextReward", nextReward);
    v("totalPeriod", totalPeriod);
    v("number", number);
  }
};
