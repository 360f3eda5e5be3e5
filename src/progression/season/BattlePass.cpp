#include "progression/season/BattlePass.h"

#include <algorithm>

#include "account/Customer.h"

int TQBattlePass::ClaimableCount() const {
  return static_cast<int>(
      std::ranges::count_if(rewards, [this](const BattlePassReward& reward) { return CanClaim(reward); }));
}

TrackProgress TQBattlePass::ProgressAt(int64_t points) const {
  std::vector<int64_t> thresholds;
  for (const BattlePassReward& reward : rewards) thresholds.push_back(reward.threshold_bp);
  return TrackProgress::Of(thresholds, points);
}

void BattlePassStatusRequest::Read(const Json& json) {
  BackendRequest::Read(json);
  std::ranges::stable_sort(answer.rewards, {}, &BattlePassReward::threshold_bp);
}

void BattlePassStatusRequest::Succeeded() {
  Customer* player = Customer::Instance();
  if (!player) return;
  player->Get<TQBattlePass>() = answer;
  player->battlePassOwned = answer.is_premium_player;
  if (!answer.code.empty()) player->battlePassPoints = answer.bp;
}
