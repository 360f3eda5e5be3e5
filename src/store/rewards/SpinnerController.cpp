#include "store/rewards/SpinnerController.h"

#include "account/CustomerManager.h"
#include "account/PrefsHelper.h"
#include "app/AnalyticsManager.h"
#include "app/AppStaticData.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/core/World.h"
#include "engine/data/Random.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/SceneChange.h"
#include "progression/tasks/TasksManager.h"
#include "store/adverts/AdvertRequests.h"
#include "store/adverts/IAdHandler.h"
#include "store/packs/OpenPackData.h"
#include "store/rewards/MoreSpins.h"
#include "store/rewards/RewardChannels.h"
#include "store/rewards/RewardsPopup.h"
#include "ui/audio/Sounds.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/navigation/HomeScreenSceneLoader.h"
#include "ui/navigation/SceneUtilities.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

Registered<SpinnerController> registered;

constexpr float fullSpeed = 1500;  // degrees a second

}  // namespace

void SpinnerController::Bind(Binder& bind) {
  bind("background", background)("pointer", pointer)("wheel", wheel)("wheelContainer", wheelContainer);
  bind("spinButton", spinButton)("titleGroup", titleGroup)("loadingSpinner", loadingSpinner);
  bind("wonPack", wonPack)("flash", flash)("retryButton", retryButton)("moreSpins", moreSpins);
  bind("freeLabel", freeLabel)("tabBar", tabBar);
  bind.Action("SpinPressed", &SpinnerController::SpinPressed);
  bind.Action("BeginPressed", &SpinnerController::Begin);
  bind.Action("ClosePressed", [](Object&) { HomeScreenSceneLoader::LoadHomeScreen(); });
}

void SpinnerController::Start() { Begin(); }

// The other rewards lie over the home screen.
void SpinnerController::BottomTabBarButtonPressed(int tab) {
  if (tab != RewardsPopup::Wheel) HomeScreenSceneLoader::LoadHomeScreenAndOpenRewardsTab(tab);
}

void SpinnerController::Begin() {
  reward.reset();
  flash->SetActive(false);
  moreSpins->object().SetActive(false);
  retryButton->SetActive(false);
  wheelContainer->SetActive(true);
  titleGroup->SetActive(true);
  Offer(false);
  loadingSpinner->SetActive(true);
  StartRoutine(Prepare());
}

// What was just bought comes first, then what costs nothing.
SpinnerController::Spin SpinnerController::NextSpin() const {
  Customer& player = *Customer::Instance();
  const bool wantsGold = std::exchange(AppStaticData::Get().wheelVisit.wantsGold, false);
  if (wantsGold) return Spin::Golden;  // the balance may not have come yet
  if (player.Get<RewardChannels>().HourlyReady() && !tooEarly) return Spin::Hourly;
  if (player.regularSpinsCount > 0) return Spin::Regular;
  return player.goldSpinsCount > 0 ? Spin::Golden : Spin::None;
}

Routine SpinnerController::Prepare() {
  RewardChannels& timed = Customer::Instance()->Get<RewardChannels>();
  const auto asked = Send<GetRewardsConsumablesChannelsRequest>();
  const bool loaded = co_await timed.Load();
  const auto request = co_await asked;
  if (!loaded || !request->succeeded || !Customer::Instance()) co_return OfferToRetry();
  RewardsPopup::ShowWhatWaits(*tabBar);
  const std::vector<RewardChannel>& channels = request->answer;
  spin = NextSpin();
  if (spin == Spin::None) co_return void(StartRoutine(OfferMore(channels)));
  loadingSpinner->SetActive(false);
  const auto channel = std::ranges::find(channels, ChannelOfSpin(), &RewardChannel::id);
  ShowWheel(spin == Spin::Hourly ? *timed.hourly : channel == channels.end() ? RewardChannel() : *channel);
  if (!std::exchange(AppStaticData::Get().wheelVisit.spinsAtOnce, false)) co_return Offer(true);
  co_await Until([this] { return !world().Get<SceneChange>().Covers(); });
  SpinPressed();
}

// The visit ends with what brings another spin.
Routine SpinnerController::OfferMore(std::vector<RewardChannel> channels) {
  auto& visit = AppStaticData::Get().wheelVisit;
  if (!visit.adWatched) {
    const auto adverts = co_await Send<ChannelStatusRequest>(static_cast<int>(AdPlacement::SPIN));
    if (!adverts->succeeded) co_return OfferToRetry();
    visit.adWatched = !adverts->answer.HasMore();
  }
  if (visit.adWatched && visit.boughtSpins) {
    co_await OnceOnTop();
    co_return HomeScreenSceneLoader::LoadHomeScreen();
  }
  for (const auto& part : {loadingSpinner, wheelContainer, titleGroup}) part->SetActive(false);
  moreSpins->Show(channels);
  // Nobody pays for what the next hour brings, should it begin meanwhile.
  const Ref timed(Customer::Instance()->Get<RewardChannels>());
  const auto isOffered = [this] { return moreSpins->object().ActiveSelf(); };
  const auto isBuying = [] {
    return AppStaticData::Get().activePopup || CanvasOverlay::Instance()->LoadingViewActive();
  };
  co_await Until(
      [&] { return !timed || !isOffered() || (timed->HourlyReady() && !tooEarly && !isBuying()); });
  if (timed && isOffered()) Begin();
}

// A friend's challenge may have been accepted while the wheel turned.
Wait SpinnerController::OnceOnTop() const {
  return Until([this] { return SceneUtilities::IsOnTop(object()); });
}

void SpinnerController::OfferToRetry() {
  loadingSpinner->SetActive(false);
  retryButton->SetActive(true);
}

void SpinnerController::ShowWheel(const RewardChannel& channel) {
  const bool golden = spin == Spin::Golden;
  background->SetSprite(golden ? "Rewards/goldSpinnerBg" : "Rewards/spinnerBg");
  pointer->SetSprite(golden ? "Rewards/goldPointer" : "Rewards/pointer");
  wheel->standIn = golden ? "Rewards/goldSpinnerV2" : "Rewards/rewardSpinnerV2";
  const std::string* key = channel.assets.Find("wheel");
  ImageManager::LoadImageForKey(key ? *key : "", wheel);
  constexpr float starts[] = {0, 168, -96};
  wheel->object().rect.SetAngle(starts[Chance().Int(0, 3)]);
}

void SpinnerController::Offer(bool ready) {
  freeLabel->SetActive(ready && spin == Spin::Hourly);  // no counter tells of it
  spinButton->SetInteractable(ready);
  spinButton->object().SetActive(ready);
  if (ready) Punch(spinButton, Property::Scale, 0.12f, 0.4);
}

void SpinnerController::SpinPressed() {
  if (!std::exchange(turning, true)) StartRoutine(Turn());
}

// The spin is spent now. Without an answer there is no reward, and what was granted all the same waits at
// home.
Routine SpinnerController::Claim() {
  Customer& player = *Customer::Instance();
  if (spin == Spin::Hourly) {
    const auto claim = co_await Send<ClaimTimedRewardRequest>(player.Get<RewardChannels>().hourly->id);
    tooEarly = !claim->succeeded && claim->HasAnswer();
    if (!claim->succeeded) co_return;
    reward = claim->answer.reward;
    AnalyticsManager::SendGenericAnalyticsEvent(
        "reward_claimed", {{"reward_type", "timed_reward"}, {"user_level", player.custProfile.level}});
  } else {
    const auto claim = co_await Send<ClaimConsumableRewardRequest>(ChannelOfSpin());
    if (claim->succeeded) reward = claim->answer;
  }
}

// From full speed.
Tween SpinnerController::SlowDown(float way) {
  const float start = wheel->object().rect.Angle();
  return TweenValue(this, start, start - way, 4 * way / fullSpeed,
                    [this](float angle) { wheel->object().rect.SetAngle(angle); })
      .Ease(Easing::OutQuart);
}

// At full speed until it is known where to stop.
Routine SpinnerController::Turn() {
  Sounds::Play("Swish");
  Offer(false);
  Tween turn = TweenTo(wheel->object(), Property::Rotation, -360, 360 / fullSpeed)
                   .Relative()
                   .Ease(Easing::Linear)
                   .Loops(Tween::Endless);
  co_await Claim();
  turn.Kill();
  if (!reward) {
    co_await SlowDown(360);
    turning = false;
    if (tooEarly) co_return Begin();
    co_return retryButton->SetActive(true);
  }
  if (!reward->pack.empty()) OpenPackData::LookOf(reward->pack.begin()->first);
  const float rest = Step() * static_cast<float>(reward->index);
  const float toRest = std::fmod(wheel->object().rect.Angle() - rest, 360.0f);
  co_await SlowDown(toRest + (toRest < 0 ? 5 : 4) * 360);
  turning = false;
  Sounds::Play("Reward");
  flash->SetActive(true);
  Punch(wheelContainer, Property::Scale, 0.04f, 0.4);
  co_await Seconds(0.5);
  co_await OnceOnTop();
  if (!PrefsHelper::CheckTutorial("reward_claimed")) PrefsHelper::SetGetStartedTaskComplete("reward_claimed");
  TasksManager::Report(TasksManager::WHEEL_SPIN, {{"rewardType", "spinner"}});
  if (reward->pack.empty()) {  // coins and the like are in the balances already
    CustomerManager::Instance()->UpdateCustomerCurrency();
    co_return Begin();
  }
  OpenPackData::Get().openingRegularSpin = spin != Spin::Golden && !AppStaticData::Get().wheelVisit.adWatched;
  OpenPackData::Get().place = wonPack->rect.WorldRect();
  OpenPackData::Open(*reward);
  // Still here afterwards? Then the pack waits at home, and the wheel goes on.
  co_await Until([] { return !CanvasOverlay::Instance()->LoadingViewActive(); });
  Begin();
}

// The pointer is struck at each border between two segments.
void SpinnerController::Update() {
  if (!turning) return;
  const float tick = std::floor(wheel->object().rect.Angle() / Step() + 0.5f);
  if (std::exchange(lastTick, tick) == tick) return;
  Sounds::Play("Tap", 0.4f);
  pointer->object().rect.SetAngle(14);
  TweenTo(pointer, Property::Rotation, 0, 0.15);
}
