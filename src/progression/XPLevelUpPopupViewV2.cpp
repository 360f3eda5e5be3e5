#include "progression/XPLevelUpPopupViewV2.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Particles.h"
#include "engine/ui/Text.h"
#include "progression/levels/XPLevelRanksHelper.h"
#include "services/Services.h"
#include "store/RewardRequests.h"
#include "store/packs/ClaimAndOpen.h"
#include "store/rewards/RewardChannels.h"
#include "store/rewards/RewardsPopup.h"
#include "store/shop/LevelUpOffer.h"
#include "ui/audio/Sounds.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/track/RewardTrack.h"

namespace {

Registered<XPLevelUpPopupViewV2> registered;

constexpr int firstReward = 2;                             // everybody begins at level 1
constexpr float tilts[] = {-12, -17, -8, 7, -14, 11, -5};  // each level's card lies in its own way

std::string LevelSeenKey() { return Customer::Instance()->custId + "_celebrated_level"; }

}  // namespace

void XPLevelUpPopupViewV2::Bind(Binder& bind) {
  bind("track", track)("rankImage", rankImage)("rankLabel", rankLabel)("emblem", emblem);
  bind("confetti", confetti);
  bind.Action("LeaderboardPressed", &XPLevelUpPopupViewV2::ShowLeaderboard);
}

void XPLevelUpPopupViewV2::Awake() {
  track->claimed.Add(this, [this](int step, int) { ClaimRewardButtonPresssed(step + firstReward); });
  if (Customer* player = Customer::Instance())
    player->Get<RewardChannels>().updated.Add(this, &XPLevelUpPopupViewV2::Show);
}

void XPLevelUpPopupViewV2::OnEnable() {
  if (!Customer::Instance()) return;
  shown = {};
  ShowLevel(LevelSeen());
  Load();
  StartRoutine(OfferForNewRank());
}

// Back from the pack of its first level. An offer doesn't outlive the change to another screen.
Routine XPLevelUpPopupViewV2::OfferForNewRank() {
  co_await Until(&CanvasOverlay::IsScreenInSight);
  LevelUpOffer::ShowNew();
}

// The way is shown all the same when the answer takes long.
void XPLevelUpPopupViewV2::Load() {
  const auto unclaimed = Send<GetClaimableLevelsRequest>();
  After(1, [this, unclaimed] {
    if (!unclaimed.Ready()) Show();
  });
  unclaimed.Then(this, [this](const auto&) { Show(); });
}

void XPLevelUpPopupViewV2::Show() {
  if (!object().ActiveInHierarchy()) return;  // another tab is open by now
  Customer& player = *Customer::Instance();
  const int reached = player.custProfile.level;
  const std::vector<int>& unclaimed = player.Get<RewardChannels>().levels;
  if (const std::tuple now(player.custProfile.xp, reached, unclaimed); std::exchange(shown, now) == now)
    return;
  std::vector<TrackStep> steps;
  for (const RWRank& row : XPLevelRanksHelper::LevelsList()) {
    if (row.level < firstReward) continue;
    const bool opensRank = XPLevelRanksHelper::IsFirstLevelInRank(row.level);
    const bool waits = std::ranges::count(unclaimed, row.level) > 0;
    TrackReward reward{.name = Localised::Of(row.attributes.reward),
                       .picture = row.assets.rewardImage,
                       .card = row.assets.rewardCard,
                       .tilt = tilts[static_cast<size_t>(row.level) % std::size(tilts)]};
    if (row.level <= reached) reward.state = waits ? TrackReward::Ready : TrackReward::Done;
    steps.push_back({.threshold = row.xp_threshold,
                     .rewards = {std::move(reward)},
                     .label = std::to_string(row.level),
                     .shield = opensRank ? row.assets.badge : "",
                     .rank = Localised::Of(row.rank)});
  }
  track->object().SetActive(true);
  track->Show(std::move(steps), player.custProfile.xp);
  if (reached < firstReward)  // no reward on the road stands for it
    track->object().Find("leftText")->Get<Text>()->SetText(std::to_string(reached));
  CelebrateOnce();
}

void XPLevelUpPopupViewV2::ShowLevel(int level) {
  const RWRank& rank = XPLevelRanksHelper::GetRWRankForLevel(level);
  rankLabel->SetText(Localised::Of(XPLevelRanksHelper::GetRankForLevel(level)) + " · " +
                     Localised::Of("Level {0}", level));
  ImageManager::LoadImageForKey(rank.assets.badge, rankImage);
}

// On a device that hasn't seen the player yet, a level is new as long as a reward waits.
int XPLevelUpPopupViewV2::LevelSeen() {
  const Customer& player = *Customer::Instance();
  const int level = player.custProfile.level;
  return std::min(Services::Current().preferences.GetInt(LevelSeenKey(), level - player.leveledUp), level);
}

void XPLevelUpPopupViewV2::CelebrateOnce() {
  const int level = Customer::Instance()->custProfile.level, before = LevelSeen();
  Services::Current().preferences.SetInt(LevelSeenKey(), level);
  if (before < level) StartRoutine(Celebrate(before, level));
}

// The shield falls in, and the old number counts on to the new one.
Routine XPLevelUpPopupViewV2::Celebrate(int from, int to) {
  ShowLevel(from);
  co_await Until(&CanvasOverlay::IsScreenInSight);
  emblem->rect.SetScale(2.4f);
  TweenTo(emblem, Property::Scale, 1, 0.5).Ease(Easing::OutBounce).OnComplete([this] {
    Sounds::Play("Level Up");
    for (const auto& colour : confetti) colour->Play();
  });
  TweenValue(this, from, to, 0.9, [this](int now) { ShowLevel(now); }).Delay(0.4);
}

void XPLevelUpPopupViewV2::ShowLeaderboard() { world().scenes.Load("LeaderboardsScene", SceneMode::Add); }

void XPLevelUpPopupViewV2::ClaimRewardButtonPresssed(int level) {
  ClaimAndOpen<ClaimLevelRewardRequest>(level, track->claimedPlace).Then(this, [this](bool claimed) {
    if (claimed) LevelUpOffer::Earn();
    RewardsPopup::OpenAfterPacks(RewardsPopup::Levels);
    Load();
  });
}
