#include "progression/BattlePass.h"

#include <algorithm>

#include "account/Customer.h"

float TQBattlePass::FillAt(int64_t points) const {
  if (bp_tier_next <= bp_tier_previous) return 1;
  const double part =
      static_cast<double>(points - bp_tier_previous) / static_cast<double>(bp_tier_next - bp_tier_previous);
  return static_cast<float>(std::clamp(part, 0.0, 1.0));
}

void BattlePassStatusRequest::Succeeded() {
  Customer* player = Customer::Instance();
  if (!player) return;
  player->Get<TQBattlePass>() = answer;
  if (!answer.code.empty()) player->battlePassPoints = answer.bp;
}
