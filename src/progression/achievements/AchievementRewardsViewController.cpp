#include "progression/achievements/AchievementRewardsViewController.h"

#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "progression/tasks/TaskRequests.h"
#include "progression/tasks/TasksManager.h"
#include "services/Services.h"
#include "store/packs/ClaimAndOpen.h"
#include "ui/track/RewardTrack.h"

namespace {

Registered<AchievementRewardsViewController> registered;

TasksManager& Tasks() { return Customer::Instance()->Get<TasksManager>(); }
std::string HeaderKey() { return Customer::Instance()->custId + "_hide_achievement_rewards_header"; }

}  // namespace

void AchievementRewardsViewController::Bind(Binder& bind) {
  bind("track", track)("rewardsInfoHeader", rewardsInfoHeader);
  bind("waiting", waiting)("tryAgain", tryAgain);
  bind.Action("Load", &AchievementRewardsViewController::Load);
  bind.Action("CloseHeader", &AchievementRewardsViewController::CloseHeader);
}

void AchievementRewardsViewController::Start() {
  if (!Customer::Instance()) return;
  rewardsInfoHeader->SetActive(!Services::Current().preferences.Has(HeaderKey()));
  track->claimed.Add(this, [this](int step, int) { ClaimRewardButtonPresssed(step); });
  Tasks().updated.Add(this, &AchievementRewardsViewController::ShowLevels);
  ShowLevels();
  Load();
}

void AchievementRewardsViewController::Load() {
  const bool isShown = !Tasks().achievementRewardlevels.levels.empty();  // as home has it
  waiting->SetActive(!isShown);
  tryAgain->SetActive(false);
  Tasks().GetAchievementRewards().Then(this, [this, isShown](bool loaded) {
    waiting->SetActive(false);
    tryAgain->SetActive(!loaded && !isShown);
  });
}

void AchievementRewardsViewController::ShowLevels() {
  const TQAchievementRewardLevels& all = Tasks().achievementRewardlevels;
  std::vector<TrackStep> steps;
  for (const TQAchievementLevel& level : all.levels) {
    TrackReward reward{.name = Localised::Of(level.name), .picture = level.img};
    if (level.threshold <= all.points)
      reward.state = level.is_unclaimed ? TrackReward::Ready : TrackReward::Done;
    steps.push_back({.threshold = level.threshold, .rewards = {std::move(reward)}});
  }
  track->Show(std::move(steps), all.points);
}

void AchievementRewardsViewController::ClaimRewardButtonPresssed(int level) {
  const TQAchievementLevel& reached = Tasks().achievementRewardlevels.levels[static_cast<size_t>(level)];
  OpenPackData::Get().xpRewardInPack = static_cast<int>(reached.rewards.xp);
  OpenPackData::Get().closed = [] { AppStaticData::Get().sceneTab = 3; };  // back to this view
  ClaimAndOpen<TasksAchievementsLevelsClaimRewardsRequest>(reached.threshold, track->claimedPlace)
      .Then(&Tasks(), [](bool) { Tasks().GetAchievementRewards(); });
}

// For good: what it says is known now.
void AchievementRewardsViewController::CloseHeader() {
  Services::Current().preferences.SetInt(HeaderKey(), 1);
  rewardsInfoHeader->SetActive(false);
}
