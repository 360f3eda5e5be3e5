#pragma once
#include "account/CustomerManager.h"
#include "app/AnalyticsManager.h"
#include "engine/data/Unicode.h"
#include "links/ReferralRequests.h"
#include "services/Services.h"
#include "store/Reward.h"

struct NewcomerReward : Reward {
  std::string referrer;  // the friend's nickname
  template <class V>
  void Members(V&& v) {
    Reward::Members(v);
    v("referrer", referrer);
  }
};

// Says who brought the player. Who asks shows what is wrong with the code.
struct ReferralTierRegisterRequest : BackendRequest<NewcomerReward> {
  const std::string code;
  explicit ReferralTierRegisterRequest(const std::string& code)
      : BackendRequest(WebRequest::Get("rewards/referral/tiered/register/{}/{}",
                                       ReferralTierStatusRequest::channel, code)
                           .ChangesSomething()),
        code(code) {
    supressErrorMessage = true;
  }
  void Succeeded() override {
    Services::Current().preferences.SetText("referee", answer.referrer);
    AnalyticsManager::SendAttributionEvent("af_invite");
    AnalyticsManager::SendGenericAnalyticsEvent("use_referral_code");
    CustomerManager::Instance()->ReferralCodeRegistered();
  }
  void HandleRequestError(const WebRequest&) override {
    CustomerManager& manager = *CustomerManager::Instance();
    if (HasAnswer() && code == TypedCode(manager.GetReferrersCode())) manager.ForgetReferrersCode();
  }
};

// For a number of friends.
struct ReferralTierClaimRequest : BackendRequest<Reward> {
  explicit ReferralTierClaimRequest(int64_t threshold)
      : BackendRequest(WebRequest::Get("rewards/referral/tiered/claim/{}/{}",
                                       ReferralTierStatusRequest::channel, threshold)
                           .ChangesSomething()) {}
};

// For one friend, by their customer id.
struct ReferralClaimRequest : BackendRequest<Reward> {
  explicit ReferralClaimRequest(const std::string& custId)
      : BackendRequest(WebRequest::Get("rewards/referrer/claim/{}", custId).ChangesSomething()) {}
};

// For the friend whose link brought the player, by their name.
struct ReferralPostRequest : BackendRequest<Reward> {
  ReferralPostRequest()
      : BackendRequest(
            WebRequest::Post("customers/referral/{}/", Services::Current().preferences.GetText("referee"))) {}
};
