#pragma once
#include "account/Customer.h"
#include "app/BackendRequest.h"
#include "engine/data/OrderedMap.h"

// How far the player has come in bringing in others.
struct ReferralTierStatus {
  struct Tier {
    int64_t threshold = 0;  // so many friends; also its name in the claim
    int claimed = -1;       // only 0 can be claimed
    OrderedMap<std::string, std::string> assets;
    std::string rewardDscr;
    bool CanBeClaimed(int64_t friends) const { return claimed == 0 && friends >= threshold; }
    template <class V>
    void Members(V&& v) {
      v("threshold", threshold);
      v("claimed", claimed);
      v("assets", assets);
      v("rewardDscr", rewardDscr);
    }
  };
  struct Friend {
    std::string custId, nickname;
    template <class V>
    void Members(V&& v) {
      v("custId", custId);
      v("nickname", nickname);
    }
  };
  std::string referralCode;  // the player's own
  int64_t referCount = 0;    // players who have used it, and have played
  std::vector<Tier> tiers;
  std::vector<Friend> unclaimed;  // those whose reward waits
  std::vector<Friend> expected;   // those who don't count yet

  template <class V>
  void Members(V&& v) {
    v("referralCode", referralCode);
    v("referCount", referCount);
    v("tiers", tiers);
    v("unclaimed", unclaimed);
    v("expected", expected);
  }
};

struct ReferralTierStatusRequest : BackendRequest<ReferralTierStatus> {
  static constexpr int channel = 100;
  ReferralTierStatusRequest()
      : BackendRequest(WebRequest::Get("rewards/referral/tiered/status/{}/", channel)) {}
  void Succeeded() override { Customer::Instance()->referralCode = answer.referralCode; }
};
