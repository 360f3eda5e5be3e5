#pragma once
#include <vector>

#include "app/BackendRequest.h"
#include "store/Reward.h"

// A way to get rewards again and again. Its pictures are file keys.
struct RewardChannel {
  static constexpr int regularSpin = 5, goldenSpin = 50;  // those that are paid with spins

  int id = 0;
  std::string name;
  int64_t nextReward = 0, totalPeriod = 0;  // epoch milliseconds, and how many lie between two rewards
  int number = 0, nextNumber = 0;           // places in the channel's sequence, from 1 on
  bool canClaim = false;
  OrderedMap<std::string, std::string> assets, rewardAssets;
  std::string storeItemUrl;

  std::string PictureOfDay(int day) const {
    const std::string* key = assets.Find(fmt::format("day_0{}", day));
    return key ? *key : "";
  }

  template <class V>
  void Members(V&& v) {
    v("id", id);
    v("name", name);
    v("nextReward", nextReward);
    v("totalPeriod", totalPeriod);
    v("number", number);
    v("nextNumber", nextNumber);
    v("canClaim", canClaim);
    v.Setter("attributes", [this](Json value) { Read(value, assets); });
    v.Setter("rewardAttributes", [this](Json value) {
      Read(value, rewardAssets);
      if (const std::string* item = rewardAssets.Find("storeItem")) storeItemUrl = *item;
    });
  }

 private:
  static void Read(const Json& attributes, OrderedMap<std::string, std::string>& assets) {
    if (const Json* sent = FindMember(attributes, "assets")) Populate(assets, *sent);
  }
};

// --- Rewards by time; the wheel of the hour and the track of the days ---

struct GetRewardChannelsRequest : BackendRequest<std::vector<RewardChannel>> {
  GetRewardChannelsRequest() : BackendRequest(WebRequest::Get("rewards/period/channels")) {}
  void Succeeded() override;
};
struct ClaimTimedRewardRequest : BackendRequest<RewardResponse> {
  explicit ClaimTimedRewardRequest(int channel)
      : BackendRequest(WebRequest::Get("rewards/period/claim/{}", channel).ChangesSomething()),
        channel(channel) {}
  const int channel;
  void Succeeded() override;
};

// --- Rewards for spins ---

struct GetRewardsConsumablesChannelsRequest : BackendRequest<std::vector<RewardChannel>> {
  GetRewardsConsumablesChannelsRequest() : BackendRequest(WebRequest::Get("rewards/consumable/channels")) {}
};
struct ClaimConsumableRewardRequest : BackendRequest<Reward> {
  explicit ClaimConsumableRewardRequest(int channel);
  const int channel;
  void Succeeded() override;
};

// --- Rewards for new levels ---

struct GetClaimableLevelsRequest : BackendRequest<std::vector<int>> {
  GetClaimableLevelsRequest() : BackendRequest(WebRequest::Get("rewards/level/unclaimed")) {}
  void Succeeded() override;
};
struct ClaimLevelRewardRequest : BackendRequest<Reward> {
  explicit ClaimLevelRewardRequest(int level)
      : BackendRequest(WebRequest::Get("rewards/level/claim/{}", level).ChangesSomething()),
        levelToClaim(level) {}
  const int levelToClaim;
  void Succeeded() override;
};

// What a promo code brings.
struct CodeReward {
  struct Pack {
    std::string mid;               // the pack's model
    std::vector<std::string> ids;  // of the packs granted
    template <class V>
    void Members(V&& v) {
      v("mid", mid);
      v("ids", ids);
    }
  };
  std::vector<Pack> packs;
  OrderedMap<std::string, Json> currency;  // by currency id
  std::vector<Json> cards;                 // each with its card model as "mid"
  template <class V>
  void Members(V&& v) {
    v("packs", packs);
    v("currency", currency);
    v("cards", cards);
  }
};

// Redeems a promo code. Who asks says what is wrong with it.
struct ClaimPromoCodeRequest : BackendRequest<CodeReward> {
  explicit ClaimPromoCodeRequest(const std::string& code)
      : BackendRequest(WebRequest::Get("rewards/redeem/{}", code).ChangesSomething()) {
    supressErrorMessage = true;
  }
  void Succeeded() override;
};
