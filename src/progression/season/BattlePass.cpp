#include "progression/season/BattlePass.h"

#include <algorithm>

#include "account/Customer.h"

int TQBattlePass::ClaimableCount() const {
  return static_cast<int>(
      std::ranges::count_if(rewards, [this](const BattlePassReward& reward) { return CanClaim(reward); }));
}

float TQBattlePass::FillAt(int64_t points) const {
  if (bp_tier_next <= bp_tier_previous) return 1;
  const double part =
      static_cast<double>(points - bp_tier_previous) / static_cast<double>(bp_tier_next - bp_tier_previous);
  return static_cast<float>(std::clamp(part, 0.0, 1.0));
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
