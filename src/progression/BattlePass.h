#pragma once
#include "app/BackendRequest.h"

// How far the player has come on the season's track of rewards. Kept in the `Customer`.
struct TQBattlePass {
  std::string code;                                // of the season; empty when none runs
  int64_t bp = 0;                                  // the player's points
  int64_t bp_tier_previous = 0, bp_tier_next = 0;  // where the present tier begins and ends; 0 after the last

  float FillAt(int64_t points) const;  // of the present tier, 0 to 1

  template <class V>
  void Members(V&& v) {
    v("code", code);
    v("bp", bp);
    v("bp_tier_previous", bp_tier_previous);
    v("bp_tier_next", bp_tier_next);
  }
};

struct BattlePassStatusRequest : BackendRequest<TQBattlePass> {
  BattlePassStatusRequest() : BackendRequest(WebRequest::Get("rewards/battlePass/status")) {}
  void Succeeded() override;
};
