#pragma once
#include "account/Customer.h"
#include "app/BackendRequest.h"

// How far the player has come in bringing in others.
struct ReferralTierStatus {
  std::string referralCode;  // the player's own
  template <class V>
  void Members(V&& v) {
    v("referralCode", referralCode);
  }
};

struct ReferralTierStatusRequest : BackendRequest<ReferralTierStatus> {
  static constexpr int channel = 100;
  ReferralTierStatusRequest()
      : BackendRequest(WebRequest::Get("rewards/referral/tiered/status/{}/", channel)) {}
  void Succeeded() override { Customer::Instance()->referralCode = answer.referralCode; }
};
