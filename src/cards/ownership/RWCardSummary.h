#pragma once
#include "engine/data/Records.h"

// What the player has of one card. The members stand in the cache file in this order.
struct RWCardSummary {
  int cmid = 0;
  int count = 0;         // stays at 0 when the last copy is gone
  int count_locked = 0;  // without the protected ones
  int count_trading = 0;
  int count_fusing = 0;
  int64_t received = 0;      // epoch milliseconds
  int64_t lastModified = 0;  // epoch milliseconds
  int count_protected = 0;
  int fusionNeed = 0;  // ingredients for making this card
  int fusionHave = 0;
  int64_t fusionDateReady = 0;  // reserved
  Json fusion;                  // as the backend sent it

  // One row of the backend's answer: an array of eight numbers and one object.
  static RWCardSummary FromArray(int cmid, const Json& array);
  // Also reads the two ingredient counts out of it.
  void SetFusion(Json value);

  int Unlocked() const { return count - count_locked; }
  // Received within the last 24 hours.
  bool IsCardNew(int64_t now) const { return received > now - 86'400'000; }
  float FusionProgress() const {
    return fusionNeed > 0 ? static_cast<float>(fusionHave) / static_cast<float>(fusionNeed) : 0;
  }

  template <class V>
  void Members(V&& v) {
    v("cmid", cmid);
    v("count", count);
    v("count_locked", count_locked);
    v("count_trading", count_trading);
    v("count_fusing", count_fusing);
    v("received", received);
    v("lastModified", lastModified);
    v("count_protected", count_protected);
    v("fusionNeed", fusionNeed);
    v("fusionHave", fusionHave);
    v("fusionDateReady", fusionDateReady);
    v.Setter("fusion", fusion, [this](Json value) { SetFusion(std::move(value)); });
  }
};
