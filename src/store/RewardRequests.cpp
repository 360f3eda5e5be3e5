#include "store/RewardRequests.h"

#include "account/CustomerManager.h"
#include "app/AnalyticsManager.h"
#include "app/Backend.h"
#include "services/UniqueId.h"
#include "store/rewards/RewardChannels.h"

void GetRewardChannelsRequest::Succeeded() {
  Backend::Current().Settle("rewards/period/claim/");
  if (Customer* player = Customer::Instance()) player->Get<RewardChannels>().Take(answer);
}

void ClaimTimedRewardRequest::Succeeded() {
  if (Customer* player = Customer::Instance()) player->Get<RewardChannels>().Claimed(channel, answer);
}

void ClaimPromoCodeRequest::Succeeded() { CustomerManager::Instance()->UpdateCustomerCurrency(); }

namespace {

// By channel, until the answer has come: asked again, it is the same spin.
struct ClaimIds : std::map<int, std::string> {};

// As 8-4-4-4-12 digits.
std::string ClaimIdOf(int channel) {
  std::string& id = Customer::Instance()->Get<ClaimIds>()[channel];
  if (!id.empty()) return id;
  id = UniqueId();
  for (const size_t place : {20, 16, 12, 8}) id.insert(place, "-");
  return id;
}

}  // namespace

ClaimConsumableRewardRequest::ClaimConsumableRewardRequest(int channel)
    : BackendRequest(
          WebRequest::Get("rewards/consumable/claim/{}/{}", channel, ClaimIdOf(channel)).ChangesSomething()),
      channel(channel) {}

void ClaimConsumableRewardRequest::Succeeded() {
  if (Customer* player = Customer::Instance()) player->Get<ClaimIds>().erase(channel);
  CustomerManager::Instance()->UpdateCustomerCurrency();
}

void GetClaimableLevelsRequest::Succeeded() {
  Customer* player = Customer::Instance();
  if (!player) return;
  player->leveledUp = !answer.empty();
  auto& rewards = player->Get<RewardChannels>();
  rewards.levels = answer;
  rewards.updated();
}

void ClaimLevelRewardRequest::Succeeded() {
  Customer* player = Customer::Instance();
  AnalyticsManager::SendAttributionEvent("af_level_achieved",
                                         {{"af_level", player ? player->custProfile.rank : ""}});
  AnalyticsManager::SendAttributionEvent(fmt::format("af_level_achieved_{}", levelToClaim));
  if (!player) return;
  const int level = player->custProfile.level;
  AnalyticsManager::SendGenericAnalyticsEvent("level_up", {{"level", level}});
  Services::Current().preferences.SetInt(player->custId + std::to_string(level) + "_claimed", 1);
  player->initialLevelUpPackOpened = true;
}
