#include "store/rewards/RewardChannels.h"

#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "engine/core/World.h"
#include "links/PushNotificationHandler.h"

namespace {
constexpr int dailyChannel = 30;
constexpr int64_t minute = 60'000;
}  // namespace

// Some players have the wheel twice as often.
int RewardChannels::HourlyChannel() const {
  if (!player.doubleRewards) return 20;
  return AppStaticData::Get().environment == "staging" ? 10 : 50;
}

Answer<bool> RewardChannels::Load() {
  const Answer<bool> done;
  Send<GetRewardChannelsRequest>().Then(this, [done](const auto& request) { done(request->succeeded); });
  return done;
}

void RewardChannels::Take(const std::vector<RewardChannel>& channels) {
  const int64_t now = World::Current().clock.UtcNow();
  for (RewardChannel channel : channels) {
    // The backend's word holds: a clock that is ahead would offer what is then refused.
    if (!channel.canClaim && channel.nextReward <= now) channel.nextReward = now + minute;
    if (channel.id == HourlyChannel()) hourly = channel;
    if (channel.id == dailyChannel) daily = channel;
  }
  PlanReminders();
  updated();
}

TimedText RewardChannels::Caption() const {
  if (!hourly || SpinsReady() > 0) return Localised::Of("Spin!");
  const int64_t seconds = (hourly->nextReward - World::Current().clock.UtcNow()) / 1000 + 1;
  const auto words = [](int64_t left) { return fmt::format("{}:{:02}", left / 60, left % 60); };
  return {seconds, words, 60 * minute / 1000};
}

// The backend's word counts, too: this device's clock may be slow.
bool RewardChannels::IsReady(const std::optional<RewardChannel>& channel) {
  return channel && (channel->canClaim || channel->nextReward <= World::Current().clock.UtcNow());
}

int RewardChannels::SpinsReady() const {
  return HourlyReady() + static_cast<int>(player.regularSpinsCount + player.goldSpinsCount);
}

int RewardChannels::LevelsReady() const { return player.leveledUp ? static_cast<int>(levels.size()) : 0; }

int RewardChannels::ReadyCount() const { return SpinsReady() + DailyReady() + LevelsReady(); }

void RewardChannels::Claimed(int channel, const RewardResponse& answer) {
  const bool isDaily = channel == dailyChannel;
  if (auto& claimed = isDaily ? daily : hourly) {
    claimed->canClaim = false;
    // A whole period from now, also by a clock that is ahead.
    claimed->nextReward = std::max(answer.nextReward, World::Current().clock.UtcNow() + answer.totalPeriod);
    claimed->number = claimed->nextNumber;
  }
  PlanReminders();
  updated();
}

// Each time that something is heard of them: a sign-out has cleared the reminders.
void RewardChannels::PlanReminders() const {
  const int64_t soon = World::Current().clock.UtcNow() + minute;  // also what a clock that is ahead puts off
  for (const auto& channel : {hourly, daily}) {
    if (!channel || channel->canClaim || channel->nextReward <= soon) continue;
    const bool isDaily = channel->id == dailyChannel;
    PushNotificationHandler::ScheduleNotificationWithEpoch(
        channel->nextReward, isDaily ? "_notification_02" : "_notification_01",
        Localised::Of(isDaily ? "NOTIFICATION Daily Reward Ready" : "NOTIFICATION Reward Ready"),
        Localised::Of("NOTIFICATION Jump back in"),
        Localised::Of(isDaily ? "NOTIFICATION daily reward waiting" : "NOTIFICATION reward waiting"),
        isDaily ? NotificationChannel::DAILY : NotificationChannel::HOURLY);
  }
}
