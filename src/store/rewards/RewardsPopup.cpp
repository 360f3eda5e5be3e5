#include "store/rewards/RewardsPopup.h"

#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "store/packs/OpenPackData.h"
#include "store/rewards/RewardChannels.h"
#include "store/shop/ProductImage.h"
#include "ui/navigation/HomeScreenSceneLoader.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/widgets/Countdown.h"

namespace {
Registered<RewardsPopup> registered;

RewardChannels& Channels() { return Customer::Instance()->Get<RewardChannels>(); }
}  // namespace

void RewardsPopup::Open(int tab) {
  if (tab < Wheel || tab > Levels) tab = Customer::Instance()->leveledUp ? Levels : Wheel;
  CanvasOverlay::Instance()->Open<RewardsPopup>("Rewards/RewardsPopup").tabBar->ButtonPressedForIndex(tab);
}

void RewardsPopup::OpenAfterPacks(Tab tab) {
  if (HomeScreenSceneLoader::IsAtHome() && OpenPackData::Get().Opening())
    OpenPackData::Get().closed = [tab] { AppStaticData::Get().rewardsTabIndex = tab; };
}

void RewardsPopup::Bind(Binder& bind) {
  bind("tabBar", tabBar)("wheelView", wheelView)("dailyView", dailyView)("levelsView", levelsView);
  bind("wheelImage", wheelImage);
  bind("spinButton", spinButton)("wheelCountdown", countdown)("waiting", waiting);
  bind("wheelSpinner", spinner)("wheelRetryButton", retryButton);
  bind.Action("Load", &RewardsPopup::Load);
  bind.Action("SpinPressed", [this](Object&) {
    AppStaticData::Get().wheelVisit.spinsAtOnce = true;
    world().scenes.Load("SpinnerScene");
  });
}

void RewardsPopup::Awake() {
  if (!Customer::Instance()) return;
  countdown->over.Add(this, [this] { After(1, [] { Channels().Load(); }); });
  Channels().updated.Add(this, &RewardsPopup::Refresh);
}

void RewardsPopup::Opened() {
  if (Customer::Instance()) Load();
}

void RewardsPopup::Load() {
  loaded = Channels().Load();
  loaded.Then(this, [this](bool) { Refresh(); });
  Refresh();
}

void RewardsPopup::Refresh() {
  const bool canSpin = Channels().SpinsReady() > 0, isUnknown = !canSpin && !Channels().hourly;
  spinButton->SetActive(canSpin);
  waiting->SetActive(!canSpin && !isUnknown);
  spinner->SetActive(isUnknown && !loaded.Ready());
  retryButton->SetActive(isUnknown && loaded.Ready());
  if (const auto& wheel = Channels().hourly) {
    const std::string* grey = wheel->assets.Find("rewardWheelGray");
    const std::string* picture = canSpin || !grey ? wheel->assets.Find("rewardWheel") : grey;
    if (picture) StoreImage::Show(*wheelImage, *picture);
    wheelImage->SetMaterial("_GreyScale", canSpin || grey ? 0.0f : 0.6f);
  }
  ShowWhatWaits(*tabBar);
  canSpin || !Channels().hourly ? countdown->Stop() : countdown->To(Channels().hourly->nextReward / 1000);
}

void RewardsPopup::ShowWhatWaits(BottomTabBarController& tabs) {
  tabs.SetBadge(Wheel, Channels().SpinsReady());
  tabs.SetBadge(Daily, Channels().DailyReady());
  tabs.SetBadge(Levels, Channels().LevelsReady());
}

void RewardsPopup::BottomTabBarButtonPressed(int tab) {
  wheelView->SetActive(tab == Wheel);
  dailyView->SetActive(tab == Daily);
  levelsView->SetActive(tab == Levels);
}
