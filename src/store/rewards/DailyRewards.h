#pragma once
#include "engine/core/Object.h"

class Button;
class Countdown;
class RewardNode;
class Text;

// A reward each day, the better the longer the player keeps coming.
class DailyRewards : public Component {
 public:
  void Bind(Binder& bind) override;
  void Start() override;
  void OnEnable() override;

 private:
  std::vector<Ref<RewardNode>> days;
  std::vector<Ref<Text>> dayLabels;
  Ref<Object> track, spinner, tryAgain, progressFill, claimButton;
  Ref<Text> readyLabel;
  Ref<Countdown> countdown;
  bool claiming = false;

  void Load();
  void Show();
  void ShowProgress();
  void ClaimRewardPressed();
  Routine Claim();
};
