#include "store/rewards/DailyRewards.h"

#include "account/Customer.h"
#include "account/PrefsHelper.h"
#include "app/AnalyticsManager.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"
#include "progression/tasks/TasksManager.h"
#include "store/packs/OpenPackData.h"
#include "store/rewards/RewardChannels.h"
#include "store/rewards/RewardsPopup.h"
#include "ui/overlay/LoadingView.h"
#include "ui/track/RewardNode.h"
#include "ui/widgets/Countdown.h"

namespace {
Registered<DailyRewards> registered;

RewardChannels& Channels() { return Customer::Instance()->Get<RewardChannels>(); }
}  // namespace

void DailyRewards::Bind(Binder& bind) {
  bind("day", days)("dayLabel", dayLabels)("progressFill", progressFill)("claimButton", claimButton);
  bind("readyLabel", readyLabel)("countdown", countdown);
  bind("track", track)("spinner", spinner)("tryAgain", tryAgain);
  bind.Action("Load", &DailyRewards::Load);
  bind.Action("ClaimRewardPressed", &DailyRewards::ClaimRewardPressed);
}

void DailyRewards::Start() {
  if (!Customer::Instance()) return;
  AnalyticsManager::SendGenericAnalyticsEvent("daily_reward_viewed");
  countdown->over.Add(this, [this] { After(1, [] { Channels().Load(); }); });
  Channels().updated.Add(this, &DailyRewards::Show);
  Every(0, 1, [this] { ShowProgress(); });
  for (const auto& day : days) day->claim = [this] { ClaimRewardPressed(); };
  Channels().daily ? Show() : Load();
}

void DailyRewards::OnEnable() { claiming = false; }

void DailyRewards::Load() {
  spinner->SetActive(true);
  tryAgain->SetActive(false);
  Channels().Load().Then(this, [this](bool) {
    spinner->SetActive(false);
    tryAgain->SetActive(!Channels().daily);
  });
}

void DailyRewards::Show() {
  const auto& channel = Channels().daily;
  if (!channel) return;
  track->SetActive(true);
  for (const auto& part : {spinner, tryAgain}) part->SetActive(false);
  const bool ready = Channels().DailyReady();
  for (size_t i = 0; i < days.size(); ++i) {
    const int day = static_cast<int>(i) + 1;
    const TrackReward reward{.state = day < channel->number   ? TrackReward::Done
                                      : day > channel->number ? TrackReward::Ahead
                                      : ready                 ? TrackReward::Ready
                                                              : TrackReward::Next,
                             .picture = channel->PictureOfDay(day),
                             .beckons = day > channel->number && i + 1 == days.size()};
    days[i]->Show(reward);
    dayLabels[i]->SetText(reward.state == TrackReward::Ready ? Localised::Of("Today")
                                                             : Localised::Of("Day [NUMBER]", day));
  }
  claimButton->SetActive(ready);
  readyLabel->object().SetActive(ready);
  countdown->object().SetActive(!ready);
  ready ? countdown->Stop() : countdown->To(channel->nextReward / 1000);
  ShowProgress();
}

void DailyRewards::ShowProgress() {
  const auto& channel = Channels().daily;
  if (!channel) return;
  const double left = static_cast<double>(channel->nextReward - world().clock.UtcNow());
  const double part = Channels().DailyReady() || channel->totalPeriod <= 0
                          ? 1
                          : std::clamp(1 - left / static_cast<double>(channel->totalPeriod), 0.0, 1.0);
  progressFill->rect.SetAnchors({0, 0}, {static_cast<float>(part), 1});
}

void DailyRewards::ClaimRewardPressed() {
  if (!std::exchange(claiming, true)) StartRoutine(Claim());
}

Routine DailyRewards::Claim() {
  const RewardChannel channel = *Channels().daily;
  const auto& claimed =
      days[static_cast<size_t>(std::clamp(channel.number, 1, static_cast<int>(days.size())) - 1)];
  const Rect place = claimed->PicturePlace();
  Punch(claimed, Property::Scale, 0.15f, 0.4);
  Reward reward;
  {
    const LoadingView loading;
    const auto claim = co_await Send<ClaimTimedRewardRequest>(channel.id);
    claiming = false;
    if (!claim->succeeded) {
      Channels().Load();  // perhaps this device's clock is fast
      co_return;
    }
    reward = claim->answer.reward;
  }
  PrefsHelper::SetGetStartedTaskComplete("daily_reward_claimed");
  TasksManager::Report(TasksManager::REWARDS, {{"rewardType", "daily"}}, 2.1);
  AnalyticsManager::SendGenericAnalyticsEvent(
      "reward_claimed", {{"reward_type", "daily_reward"}, {"reward_number", channel.number}});
  OpenPackData::Get().place = place;
  OpenPackData::Open(reward);
  if (Channels().ReadyCount() > 0)
    RewardsPopup::OpenAfterPacks(Channels().SpinsReady() > 0 ? RewardsPopup::Wheel : RewardsPopup::Levels);
  AnalyticsManager::SendGenericAnalyticsEvent("daily_reward_claimed");
}
