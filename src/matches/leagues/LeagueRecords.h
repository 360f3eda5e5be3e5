#pragma once
#include "battle/engine/records/LeagueRules.h"
#include "store/Reward.h"

// What the backend tells about leagues. Dates are in seconds since 1970.

// A tier of a season; the top one is number 1.
struct LeagueStatusTier {
  std::string tierName;
  int64_t tier = 0;
  int64_t threshold = 0;
  int64_t thresholdScore = 0;  // where it begins
  std::vector<Json> reward;
  OrderedMap<std::string, Json> assets;  // keys of pictures: "circle" is its badge

  // Empty when there is none.
  std::string Asset(const std::string& name) const {
    const Json* key = assets.Find(name);
    return key && key->is_string() ? key->get<std::string>() : "";
  }

  template <class V>
  void Members(V&& v) {
    v("tierName", tierName);
    v("tier", tier);
    v("threshold", threshold);
    v("thresholdScore", thresholdScore);
    v("reward", reward);
    v("assets", assets);
  }
};

// The same in the list of all tiers.
struct LeagueTierDetail : LeagueStatusTier {
  std::string rewardDscr, rewardHeading;
  std::string rankThreshold, upperThreshold;              // its first and last score; the top one has no last
  int64_t coinAmount = 0, gemAmount = 0, cardAmount = 0;  // that the reward holds at least
  int64_t shieldThreshold = 0;  // points from here to the tier above; counted on the device

  template <class V>
  void Members(V&& v) {
    LeagueStatusTier::Members(v);
    v("rewardDscr", rewardDscr);
    v("rewardHeading", rewardHeading);
    v("rankThreshold", rankThreshold);
    v("upperThreshold", upperThreshold);
    v("coinAmount", coinAmount);
    v("gemAmount", gemAmount);
    v("cardAmount", cardAmount);
  }
};

// A season, and how the player stands in it.
struct LeagueStatusDetail {
  std::string channelId;
  int64_t startDate = 0, endDate = 0;  // no end: none is running
  std::string title;
  int64_t currentRank = 0, currentScore = 0;
  int64_t battleCount = 0, battleWon = 0;
  std::optional<LeagueStatusTier> currentTier, previousTier, nextTier;
  std::optional<LeagueStatusTier> unclaimedReward;  // of the season before, until it is claimed
  LeagueAttributes attributes;
  std::optional<LeagueRules> rules;

  std::string Channel() const { return channelId.empty() ? "0" : channelId; }
  bool IsIn(const LeagueStatusTier& tier) const {
    return currentTier && currentTier->tierName == tier.tierName;
  }
  bool HasPassed(const LeagueStatusTier& tier) const {
    return tier.thresholdScore < currentScore && !IsIn(tier);
  }

  template <class V>
  void Members(V&& v) {
    v("channelId", channelId);
    v("startDate", startDate);
    v("endDate", endDate);
    v("title", title);
    v("currentRank", currentRank);
    v("currentScore", currentScore);
    v("battleCount", battleCount);
    v("battleWon", battleWon);
    v("currentTier", currentTier);
    v("previousTier", previousTier);
    v("nextTier", nextTier);
    v("unclaimedReward", unclaimedReward);
    v("attributes", attributes);
    v("rules", rules);
  }
};

// A row of the standings.
struct LeaguePositionDetail {
  int64_t rank = 0;
  std::string nickname;
  int64_t customerId = 0;
  int64_t score = 0;
  int64_t tier = 0;

  template <class V>
  void Members(V&& v) {
    v("rank", rank);
    v("nickname", nickname);
    v("customerId", customerId);
    v("score", score);
    v("tier", tier);
  }
};

// How the season before has ended.
struct LeagueHistoryDetail {
  int64_t endDate = 0;
  std::vector<LeaguePositionDetail> leaderboard;

  template <class V>
  void Members(V&& v) {
    v("endDate", endDate);
    v("leaderboard", leaderboard);
  }
};

struct LeagueClaimRewardDetail {
  std::string channelId;
  RewardResponse rewardIssued;

  template <class V>
  void Members(V&& v) {
    v("channelId", channelId);
    v("rewardIssued", rewardIssued);
  }
};
