#pragma once
#include "app/BackendRequest.h"
#include "store/Reward.h"
#include "ui/track/TrackProgress.h"

// A reward on the season's track.
struct BattlePassReward {
  std::string code;          // it is claimed by this
  int64_t threshold_bp = 0;  // points that reach it
  bool is_premium = false;
  enum class Claim { NotReached = -1, Open = 0, Done = 1 } is_claimed = Claim::NotReached;
  std::string name, img;  // of what it gives; the picture's file key

  template <class V>
  void Members(V&& v) {
    v("code", code);
    v("threshold_bp", threshold_bp);
    v("is_premium", is_premium);
    v("is_claimed", is_claimed);
    v.Setter("attributes", [this](const Json& attributes) {
      name = ValueOr(attributes, "name", "");
      const Json* assets = FindMember(attributes, "assets");
      img = assets ? ValueOr(*assets, "bgClaim", "") : "";
    });
  }
};

// A season: a track of rewards, and how far the player has come on it. The last one that was asked for is
// kept in the `Customer`:
//
//   const auto& season = Customer::Instance()->Get<TQBattlePass>();
//   if (season.Exists()) ShowBadge(season.ClaimableCount());
struct TQBattlePass {
  std::string code;                      // empty when none runs
  int64_t start_date = 0, end_date = 0;  // epoch milliseconds
  std::string status;                    // "active", "closed", or something else in between
  std::string name;
  OrderedMap<std::string, std::string> assets;  // "battle_pass_bg", "season_header_img", "bp_reward_img"
  int64_t next_start_date = 0;                  // of the season after it; 0: not known
  std::string next_code;

  int64_t bp = 0;                                         // the player's points
  int64_t bp_max_threshold = 0;                           // those of the last reward
  int64_t bp_tier_previous = 0, bp_tier_next = 0;         // where the present tier begins and ends;
  int64_t bp_tier_requirement = 0, bp_tier_progress = 0;  // 0 after the last
  bool is_premium_player = false;
  std::vector<BattlePassReward> rewards;  // by threshold

  bool Exists() const { return !code.empty() || !next_code.empty(); }
  bool IsActive() const { return status == "active" || (status != "closed" && next_start_date <= 0); }
  // When it ends, or after that the next one begins. The device's clock may say that it has done so already.
  int64_t NextChange() const { return IsActive() ? end_date : next_start_date; }
  // Once a season is over, whatever is open may be claimed.
  bool CanClaim(const BattlePassReward& reward) const {
    return reward.is_claimed == BattlePassReward::Claim::Open &&
           (!reward.is_premium || is_premium_player || !IsActive());
  }
  int ClaimableCount() const;
  TrackProgress ProgressAt(int64_t points) const;

  template <class V>
  void Members(V&& v) {
    v("code", code);
    v("start_date", start_date);
    v("end_date", end_date);
    v("status", status);
    v("next_start_date", next_start_date);
    v("next_code", next_code);
    v("bp", bp);
    v("bp_max_threshold", bp_max_threshold);
    v("bp_tier_previous", bp_tier_previous);
    v("bp_tier_next", bp_tier_next);
    v("bp_tier_requirement", bp_tier_requirement);
    v("bp_tier_progress", bp_tier_progress);
    v("is_premium_player", is_premium_player);
    v("rewards", rewards);
    v.Setter("attributes", [this](const Json& attributes) {
      name = ValueOr(attributes, "name", "");
      if (const Json* sent = FindMember(attributes, "assets")) Populate(assets, *sent);
    });
  }
};

struct BattlePassStatusRequest : BackendRequest<TQBattlePass> {
  BattlePassStatusRequest() : BackendRequest(WebRequest::Get("rewards/battlePass/status")) {}
  void Read(const Json& json) override;
  void Succeeded() override;
};

struct BattlePassRewardClaimRequest : BackendRequest<Reward> {
  explicit BattlePassRewardClaimRequest(const std::string& code)
      : BackendRequest(WebRequest::Get("rewards/battlePass/claim/{}", code).ChangesSomething()) {
    supressErrorMessage = true;  // the track, read anew, shows what has become of it
  }
};
