#pragma once
#include "engine/core/Object.h"
#include "links/ReferralRequests.h"

class AvatarHelper;
struct Reward;
class Text;

// The player's code for others, and what those who use it bring. New players can enter somebody else's, too.
class InviteViewController : public Component {
 public:
  // Whoever claims it among the invitations comes back to them.
  static void OpenPack(const Reward& reward);

  void Bind(Binder& bind) override;
  void Awake() override;
  void OnEnable() override;

 private:
  ReferralTierStatus referralTierStatus;
  Ref<AvatarHelper> avatar;
  Ref<Text> codeLabel, countdownLabel;
  Ref<Object> ownCode, enterCode, createAccountPrompt, rewards, completedRewards, loadingSpinner, retryButton;

  void LoadReferralData();
  void LookForNewcomers();
  void Show(const ReferralTierStatus& status);
  void SetupUI();
  void ShowCountdown();
  void Invite();
  void ShowRewards();
  void ClaimReferralReward(int64_t threshold);
  void CopyReferralCodeButtonPressed();
  void CreateAccountPromptButtonPressed();
};
