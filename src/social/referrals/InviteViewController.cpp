#include "social/referrals/InviteViewController.h"

#include "account/CreateAccountPopup.h"
#include "account/CustomerManager.h"
#include "app/AnalyticsManager.h"
#include "app/AppStaticData.h"
#include "app/InBackground.h"
#include "app/Localised.h"
#include "app/ShownName.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "links/DynamicLinkHandler.h"
#include "services/Services.h"
#include "social/FriendQRCodePopup.h"
#include "social/alerts/AlertsManager.h"
#include "social/avatars/AvatarHelper.h"
#include "social/referrals/ReferralCodeRewardCell.h"
#include "social/referrals/ReferralCodeViewController.h"
#include "social/referrals/ReferralInfoPopup.h"
#include "social/referrals/ReferralRewardPopup.h"
#include "social/referrals/ReferralRewardRequests.h"
#include "store/packs/OpenPackData.h"
#include "ui/overlay/LoadingView.h"

namespace {

Registered<InviteViewController> registered;

constexpr int64_t minute = 60, hour = 3600;

std::string TimeLeft(int64_t seconds) {
  const int64_t minutes = std::max<int64_t>(seconds / minute, 1), hours = seconds / hour;
  if (seconds <= hour)
    return Localised::Count(minutes, "You have [NUMBER] minute left to ente",
                            "You have [NUMBER] minutes left to ent");
  return Localised::Count(hours, "You have [NUMBER] hour left to enter",
                          "You have [NUMBER] hours left to enter");
}

void ShareReferralCode() {
  AnalyticsManager::SendGenericAnalyticsEvent("share_referral_link");
  AnalyticsManager::SendAttributionEvent("af_referral_link_shared");
  DynamicLinkHandler::ShareDynamicLink(DynamicLinkHandler::Referral);
}

}  // namespace

void InviteViewController::Bind(Binder& bind) {
  bind("avatar", avatar)("codeLabel", codeLabel)("countdownLabel", countdownLabel);
  bind("ownCode", ownCode)("enterCode", enterCode)("createAccountPrompt", createAccountPrompt);
  bind("rewards", rewards)("completedRewards", completedRewards)("loadingSpinner", loadingSpinner);
  bind("retryButton", retryButton);
  bind.Action("RetryPressed", &InviteViewController::LoadReferralData);
  bind.Action("InfoPressed", [this](Object&) {
    ReferralInfoPopup::Open([self = Ref(*this)] {
      if (self) self->Invite();
    });
  });
  bind.Action("LargeButtonPressed", [](Object&) { ReferralCodeViewController::Open(); });
  bind.Action("CopyReferralCodeButtonPressed", &InviteViewController::CopyReferralCodeButtonPressed);
  bind.Action("CreateAccountPromptButtonPressed", &InviteViewController::CreateAccountPromptButtonPressed);
  bind.Action("GenerateQRButtonPressed", [this](Object&) {
    if (!referralTierStatus.referralCode.empty()) FriendQRCodePopup::Open(DynamicLinkHandler::Referral);
  });
  bind.Action("ShareReferralCodeButtonPressed", [](Object&) { ShareReferralCode(); });
}

void InviteViewController::Awake() {
  Customer::Instance()->Get<AlertsManager>().alertsUpdated.Add(this, [this] {
    if (object().ActiveInHierarchy()) LookForNewcomers();
  });
  Every(1, [this] { ShowCountdown(); });
}

void InviteViewController::OnEnable() {
  avatar->LoadAvatarForUser(Customer::Instance()->custId);
  SetupUI();
  LoadReferralData();
}

void InviteViewController::LoadReferralData() {
  loadingSpinner->SetActive(referralTierStatus.referralCode.empty());
  retryButton->SetActive(false);
  Send<ReferralTierStatusRequest>().Then(this, [this](const auto& request) {
    if (request->succeeded) return Show(request->answer);
    loadingSpinner->SetActive(false);
    retryButton->SetActive(referralTierStatus.referralCode.empty());
  });
}

// A friend may have used the code. Else the rows stay as they are, under a finger perhaps.
void InviteViewController::LookForNewcomers() {
  Send<InBackground<ReferralTierStatusRequest>>().Then(this, [this](const auto& request) {
    const auto friends = [](const ReferralTierStatus& status) {
      return std::tuple(status.referCount, status.unclaimed.size(), status.expected.size());
    };
    if (request->succeeded && friends(request->answer) != friends(referralTierStatus)) Show(request->answer);
  });
}

void InviteViewController::Show(const ReferralTierStatus& status) {
  loadingSpinner->SetActive(false);
  retryButton->SetActive(false);
  referralTierStatus = status;
  std::erase_if(referralTierStatus.tiers, [](const auto& tier) { return tier.claimed == 1; });
  SetupUI();
  ShowRewards();
}

// Guests have no code to share.
void InviteViewController::SetupUI() {
  const bool guest = CustomerManager::Instance()->IsGuest();
  createAccountPrompt->SetActive(guest);
  ownCode->SetActive(!guest);
  codeLabel->SetText(referralTierStatus.referralCode);
  ShowCountdown();
}

void InviteViewController::ShowCountdown() {
  const auto& manager = *CustomerManager::Instance();
  enterCode->SetActive(!manager.IsGuest() && manager.MayEnterReferralCode());
  if (!enterCode->ActiveSelf()) return;
  countdownLabel->SetText({manager.SecondsToEnterCode(), TimeLeft});
}

// First the friends who have come, then what more of them will bring. Only the next step has a bar.
void InviteViewController::ShowRewards() {
  rewards->DestroyChildren();
  const auto show = [this](ReferralCodeRewardCell::Content content) {
    Templates::Create<ReferralCodeRewardCell>("Referrals/TierRow", *rewards).Show(std::move(content));
  };
  for (const auto& newcomer : referralTierStatus.unclaimed)
    show({.title = ShownName(newcomer.nickname),
          .reward = Localised::Of("Used your referral code!"),
          .claim = [newcomer] { ReferralRewardPopup::Open(newcomer); }});
  for (const auto& newcomer : referralTierStatus.expected)
    show({.title = ShownName(newcomer.nickname), .reward = Localised::Of("A pack once they can trade.")});
  bool isNext = true;
  for (const auto& tier : referralTierStatus.tiers) {
    const std::string* picture = tier.assets.Find("bg");
    ReferralCodeRewardCell::Content content{
        .title = Localised::Count(tier.threshold, "REFERRAL", "REFERRALS"),
        .reward = tier.rewardDscr,
        .picture = picture ? *picture : ""};
    if (tier.CanBeClaimed(referralTierStatus.referCount)) {
      content.claim = [this, friends = tier.threshold] { ClaimReferralReward(friends); };
    } else if (std::exchange(isNext, false)) {
      content.reached = referralTierStatus.referCount;
      content.needed = tier.threshold;
    }
    show(std::move(content));
  }
  completedRewards->SetActive(referralTierStatus.tiers.empty());
}

void InviteViewController::ClaimReferralReward(int64_t threshold) {
  Send<ReferralTierClaimRequest>(threshold).Then(this, [this, loading = LoadingView()](const auto& request) {
    request->succeeded ? OpenPack(request->answer) : LoadReferralData();
  });
}

void InviteViewController::OpenPack(const Reward& reward) {
  if (World::Current().Find<InviteViewController>())
    OpenPackData::Get().closed = [] { AppStaticData::Get().sceneTab = 2; };  // to the invitations
  OpenPackData::Open(reward);
}

void InviteViewController::Invite() {
  CustomerManager::Instance()->IsGuest() ? CreateAccountPromptButtonPressed() : ShareReferralCode();
}

void InviteViewController::CopyReferralCodeButtonPressed() {
  if (referralTierStatus.referralCode.empty()) return;
  Services::Current().clipboard.SetText(referralTierStatus.referralCode);
  codeLabel->SetText(Localised::Of("Copied"));
  After(2, [this] { codeLabel->SetText(referralTierStatus.referralCode); });
}

void InviteViewController::CreateAccountPromptButtonPressed() {
  CreateAccountPopup::Open(
      [view = Ref(*this)] {
        if (view) view->LoadReferralData();
      },
      "REGISTER TO UNLOCK REFERRALS!");
}
