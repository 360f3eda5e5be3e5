#pragma once
#include <cstdint>
#include <string>

#include "engine/data/OrderedMap.h"

// What the operator has decided about a player: the node "status_user/<uid>".
struct PlayerStatus {
  struct Waiting {
    bool level = false;  // rewards of XP levels
    template <class V>
    void Members(V&& v) {
      v("level", level);
    }
  } reward;
  OrderedMap<std::string, bool> flags;  // "INTERSTITIALS_ENABLED", "DOUBLE_REWARDS"
  int64_t tradeBanEndTimestamp = 0;     // epoch milliseconds; 0: no ban
  bool proTrader = false;               // trades cost no tokens
  int64_t proTraderTime = 0;            // until then, in epoch milliseconds

  template <class V>
  void Members(V&& v) {
    v("reward", reward);
    v("flags", flags);
    v("tradeBanEndTimestamp", tradeBanEndTimestamp);
    v("proTrader", proTrader);
    v("proTraderTime", proTraderTime);
  }
};
