#pragma once
#include "engine/core/Object.h"

class RewardTrack;

// What the points of achievements bring: a pack at each step of their road.
class AchievementRewardsViewController : public Component {
 public:
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<RewardTrack> track;
  Ref<Object> rewardsInfoHeader, waiting, tryAgain;

  void Load();
  void ShowLevels();
  void ClaimRewardButtonPresssed(int level);
  void CloseHeader();
};
