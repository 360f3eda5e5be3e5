#include "progression/BattlePassViewController.h"

#include "account/Customer.h"
#include "app/AnalyticsManager.h"
#include "app/InBackground.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "progression/season/BattlePass.h"
#include "store/packs/ClaimAndOpen.h"
#include "store/products/IAPManager.h"
#include "store/shop/LoadBuyProductView.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/navigation/HomeScreenSceneLoader.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/overlay/NotificationController.h"
#include "ui/popups/Popup.h"
#include "ui/track/RewardTrack.h"
#include "ui/widgets/Countdown.h"
#include "ui/widgets/EmptyStateHelper.h"

namespace {

Registered<BattlePassViewController> registered;

constexpr const char* premium = "season_pass";  // in the shop

TQBattlePass& Season() { return Customer::Instance()->Get<TQBattlePass>(); }

TrackReward Describe(const BattlePassReward& reward) {
  const TQBattlePass& season = Season();
  const bool isOpen = reward.is_claimed == BattlePassReward::Claim::Open;
  TrackReward shown{.name = Localised::Of(reward.name), .picture = reward.img};
  if (season.CanClaim(reward)) shown.state = TrackReward::Ready;
  if (reward.is_claimed == BattlePassReward::Claim::Done) shown.state = TrackReward::Done;
  shown.reached = isOpen;
  shown.locked = reward.is_premium && !season.is_premium_player && (season.IsActive() || !isOpen);
  return shown;
}

void ShowPicture(const std::string* key, TarvoRawImage& image) {
  if (key) ImageManager::LoadImageForKey(*key, &image);
}

}  // namespace

void BattlePassViewController::Bind(Binder& bind) {
  bind("backgroundImage", backgroundImage)("headerImage", headerImage)("titleLabel", titleLabel);
  bind("endDateLabel", endDateLabel)("timerContainer", timerContainer)("track", track);
  bind("scroller", scroller)("timerLabel", timerLabel)("nextSeason", nextSeason)("season", season);
  bind("emptyState", emptyState)("header", header);
  bind("infoButton", infoButton)("premiumLock", premiumLock)("loadingSpinner", loadingSpinner);
  bind("premiumSeasonPassLabel", premiumLabel)("leagueHint", leagueHint)("nextSeasonLabel", nextSeasonLabel);
  bind("nextSeasonHint", nextSeasonHint);
  bind.Action("PremiumPressed", &BattlePassViewController::PremiumPressed);
  bind.Action("BackPressed", std::function([](Object&) { HomeScreenSceneLoader::LoadHomeScreen(); }));
  bind.Action("InfoPressed", &BattlePassViewController::InfoPressed);
}

void BattlePassViewController::Start() {
  if (!Customer::Instance()) return;
  track->claimed.Add(this, &BattlePassViewController::ClaimReward);
  for (Countdown* countdown : {timerLabel.Get(), endDateLabel.Get()})
    countdown->askNext.Add(this, &BattlePassViewController::Load);
  timerLabel->over.Add(this, [this] { nextSeasonHint->Show("Coming soon"); });
  Customer::Instance()->Get<IAPManager>().bought.Add(this, [this](const RWPurchase& purchase) {
    if (purchase.productId != premium) return;
    Season().is_premium_player = true;
    ShowSeason();
  });
  // The player's other device may have claimed a reward, or bought the premium pass.
  Customer::Instance()->possessionsChanged.Add(this, &BattlePassViewController::Load);
  if (Season().Exists()) ShowSeason();  // as home has it
  if (const Visit visit = std::exchange(Customer::Instance()->Get<Visit>(), {}); visit.position > 0)
    scroller->SetListPosition(visit.position);
  Load();
}

void BattlePassViewController::Load() {
  if (Season().Exists()) {  // it is on show, and isn't to miss the next one
    Send<InBackground<BattlePassStatusRequest>>().Then(this, [this](const auto&) { ShowSeason(); });
    return;
  }
  loadingSpinner->SetActive(true);
  emptyState->HideEmptyState();
  Send<BattlePassStatusRequest>().Then(this, [this](const auto& request) {
    loadingSpinner->SetActive(false);
    if (request->succeeded) return ShowSeason();
    emptyState->ShowEmptyState(EmptyStateEnum::NOT_LOADED);
    emptyState->OfferWayOn("Try again", [this] { Load(); });
  });
}

void BattlePassViewController::ShowSeason() {
  const TQBattlePass& now = Season();
  TellOfUnclaimed();
  emptyState->HideEmptyState();
  ShowPicture(now.assets.Find("battle_pass_bg"), *backgroundImage);
  ShowPicture(now.assets.Find("season_header_img"), *headerImage);
  header->SetActive(true);
  season->SetActive(!now.rewards.empty());
  infoButton->SetActive(now.IsActive());
  nextSeason->SetActive(false);
  now.rewards.empty() ? ShowPause() : ShowRewards();
}

// When the pass closes, they come as packs.
void BattlePassViewController::TellOfUnclaimed() {
  const auto& rewards = Season().rewards;
  if (!claimable.empty() && !std::ranges::count(rewards, claimable, &BattlePassReward::code)) {
    auto& banner =
        CanvasOverlay::Instance()->Notify<NotificationController>("Notifications/GenericNotification");
    banner.SetText(titleLabel->GetText(), true);
    banner.SetText(Localised::Of("What you had reached waits at home."), false);
  }
  const auto open =
      std::ranges::find_if(rewards, [](const auto& reward) { return Season().CanClaim(reward); });
  claimable = open == rewards.end() ? "" : open->code;
}

void BattlePassViewController::ShowRewards() {
  const TQBattlePass& now = Season();
  titleLabel->SetText(now.name);
  timerContainer->SetActive(world().clock.UtcNow() < now.NextChange());
  endDateLabel->To(now.NextChange() / 1000);
  // The league of the same name goes on until then.
  leagueHint->object().SetActive(now.end_date < now.next_start_date);
  leagueHint->Show(now.IsActive() ? "The pass closes a little before the league ends."
                                  : "The pass is closed. The league still runs.");
  premiumLock->SetActive(!now.is_premium_player);
  premiumLabel->Show(CanUnlockPremium() ? "Unlock premium" : "Premium");
  std::vector<TrackStep> steps;
  codes.clear();
  for (const BattlePassReward& reward : now.rewards) {
    if (steps.empty() || steps.back().threshold != reward.threshold_bp) {
      steps.push_back({.threshold = reward.threshold_bp, .rewards = std::vector<TrackReward>(2)});
      codes.emplace_back();
    }
    codes.back()[reward.is_premium] = reward.code;
    steps.back().rewards[reward.is_premium] = Describe(reward);
  }
  track->isOver = !now.IsActive();
  track->Show(std::move(steps), now.bp);
}

bool BattlePassViewController::CanUnlockPremium() const {
  return !Season().is_premium_player && Season().IsActive();
}

// Where it can't be unlocked this is but a heading.
void BattlePassViewController::PremiumPressed() {
  if (CanUnlockPremium()) LoadBuyProductView::ShowViewWithProductCode(premium, premium);
}

void BattlePassViewController::InfoPressed() {
  const Object& info = CanvasOverlay::Instance()->Open<Popup>("SeasonPass/InfoPopup").object();
  ShowPicture(Season().assets.Find("bp_reward_img"), *info.Find("seasonImage")->Get<TarvoRawImage>());
}

void BattlePassViewController::ClaimReward(int step, int reward) {
  const std::string& code = codes[static_cast<size_t>(step)][static_cast<size_t>(reward)];
  OpenPackData::Get().closed = [position = scroller->ListPosition()] {  // back to the same place
    Customer::Instance()->Get<Visit>().position = position;
  };
  ClaimAndOpen<BattlePassRewardClaimRequest>(code, track->claimedPlace).Then(this, [this](bool claimed) {
    if (claimed) AnalyticsManager::SendGenericAnalyticsEvent("season_pass_reward_claimed");
    Load();
  });
}

void BattlePassViewController::ShowPause() {
  const TQBattlePass& now = Season();
  nextSeason->SetActive(now.next_start_date > 0);
  if (now.next_start_date <= 0) return emptyState->ShowEmptyState(EmptyStateEnum::QUESTS);
  nextSeasonLabel->SetText(now.name);
  nextSeasonHint->Show("The next season begins in");
  timerLabel->To(now.next_start_date / 1000);
}
