#include "home/HomeHubController.h"

#include "account/CustomerManager.h"
#include "account/PrefsHelper.h"
#include "app/AnalyticsManager.h"
#include "app/AppStaticData.h"
#include "app/InBackground.h"
#include "app/LocalisationManager.h"
#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "battle/engine/records/GameStaticData.h"
#include "cards/db/CatalogueRequests.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/SceneChange.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "home/HomeArrivals.h"
#include "home/HomeScreenNotification.h"
#include "launch/PublicDataRequest.h"
#include "matches/MatchmakingManager.h"
#include "matches/ResultReports.h"
#include "matches/leagues/LeagueRequests.h"
#include "matches/modes/DeckChoice.h"
#include "matches/modes/GameModeController.h"
#include "onboarding/OnboardingCompletePopupController.h"
#include "progression/levels/XPLevelRanksHelper.h"
#include "progression/tasks/TasksManager.h"
#include "services/Services.h"
#include "settings/LanguageMessagePopup.h"
#include "social/alerts/AlertsManager.h"
#include "social/avatars/AvatarHelper.h"
#include "social/avatars/PlayerNonconImageLoader.h"
#include "social/friends/FriendRequests.h"
#include "store/adverts/IAdHandler.h"
#include "store/packs/OpenPackData.h"
#include "store/products/IAPManager.h"
#include "store/rewards/RewardChannels.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/navigation/HomeScreenSceneLoader.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/widgets/Countdown.h"

namespace {

Registered<HomeHubController> registered;

// Whoever comes back within a minute is spared what was asked and shown a moment ago.
struct LastVisit {
  int64_t time = 0;  // epoch milliseconds
};
bool WasHereJustNow(Customer& player) {
  constexpr int64_t pause = 60'000;
  int64_t& last = player.Get<LastVisit>().time;
  const int64_t now = World::Current().clock.UtcNow(), since = now - last;
  if (since >= 0 && since <= pause) return true;
  last = now;
  return false;
}

bool IsHomeInSight() {
  return HomeScreenSceneLoader::IsAtHome() && !AppStaticData::Get().activePopup &&
         CanvasOverlay::IsScreenInSight();
}

// Of the league that the player has heard of last, in epoch seconds; 0 without one.
int64_t SeasonEnd() {
  const std::string end = Customer::Instance()->custId + "_leagueEndDate";
  return std::atoll(Services::Current().preferences.GetText(end).c_str());
}

// Whoever is led away by a popup of the first visit is welcomed on the way back.
struct QuestsWelcome {
  bool isDue = false;
};

// The first visit of a new player is for looking around.
bool IsFirstVisit(const Customer& player) {
  Preferences& device = Services::Current().preferences;
  const std::string visited = player.custId + "_visited_home_screen";
  if (player.prefs.getStartedComplete || device.Has(visited)) return false;
  device.SetInt(visited, 1);
  device.SetTime(player.custId + "_first_home_time_v2", World::Current().clock.UtcSeconds());
  if (!player.IsBeginner()) return false;  // who has played on another device
  AnalyticsManager::SendGenericAnalyticsEvent("onboarding_step", {{"step_name", "welcomePopupShown"}});
  return true;
}

// Once the player has a name that the friend will know.
void BefriendWhoInvited(const Customer& player) {
  constexpr const char* referee = "referee";
  Preferences& device = Services::Current().preferences;
  const std::string name = device.GetText(referee);
  if (name.empty() || !player.HasNickname()) return;
  device.Delete(referee);
  Send<InBackground<AddFriendRequest>>("", name);  // who may have left meanwhile
}

}  // namespace

void HomeHubController::Bind(Binder& bind) {
  bind("background", background)("avatar", avatar)("xpNotification", xpNotification);
  bind("nicknameLabel", nicknameLabel)("levelLabel", levelLabel)("rankLabel", rankLabel)("xpFill", xpFill);
  bind("modeLabel", modeLabel)("leftRail", leftRail)("rightRail", rightRail)("matchButton", matchButton);
  bind("leagueBadge", leagueBadge)("rewardsHandPointer", rewardsHandPointer)("stage", stage);
}

void HomeHubController::Start() {
  Customer* customer = Customer::Instance();
  GameStaticData::ClearData();
  Services::Current().rooms->ClearProperties();
  CustomerManager::Instance()->SetOnlineStatus(OnlineStatus::Online);
  AppStaticData::Get().appLoaded = true;
  AppStaticData::Get().wheelVisit = {};
  customer->nicknameChanged.Add(this, &HomeHubController::ShowPlayer);
  customer->Get<RewardChannels>().updated.Add(this, &HomeHubController::ShowPlayer);
  CustomerManager::Instance()->CustomerUpdatedDelegate.Add(this, &HomeHubController::AskForLevelRewards);
  customer->Get<LeagueProgress>().heard.Add(this, &HomeHubController::FollowLeague);
  LocalisationManager::Get().languageChanged.Add(this, &HomeHubController::ShowPlayer);
  PlayerNonconImageLoader::LoadBackgroundImage(*background);
  customer->Get<PlayerNonconImageLoader::HomeScenery>().changed.Add(
      this, [this] { PlayerNonconImageLoader::LoadBackgroundImage(*background); });
  if (customer->deck && customer->deck->key.empty()) customer->deck.reset();  // it was for one match
  // Later, whoever has no deck has deleted it.
  if (!customer->deck && customer->IsBeginner()) DeckChoice::GiveFirstDeck();
  modeLabel->Show(GameModeController::LastMode() == GameStaticData::GameType::LEAGUE ? "Leagues"
                                                                                     : "Casual matches");
  ShowPlayer();
  Refresh();
  world().paused.Add(this, [this](bool paused) {
    if (!paused) Refresh();  // it may be another day
  });
  customer->Get<IAPManager>().FollowOffers(*this);
  if (std::exchange(AppStaticData::Get().showInterstitial, false)) IAdHandler::Current().ShowInterstitialAd();
  const bool comesBack = HomeArrival::ComeBack();
  StartRoutine(ComeIn());
  StartRoutine(Arrive(comesBack));
}

// What stands at the sides comes in from there, and the way into a match pops last.
Routine HomeHubController::ComeIn() {
  constexpr float away = 260;  // beyond the edge
  const float left = leftRail->rect.AnchoredPosition().x, right = rightRail->rect.AnchoredPosition().x;
  leftRail->rect.SetAnchoredPosition({left - away, leftRail->rect.AnchoredPosition().y});
  rightRail->rect.SetAnchoredPosition({right + away, rightRail->rect.AnchoredPosition().y});
  matchButton->rect.SetScale(0.8f);
  co_await Until([this] { return !world().Get<SceneChange>().Covers(); });
  TweenTo(leftRail, Property::AnchoredX, left, 0.4).Ease(Easing::OutBack);
  TweenTo(rightRail, Property::AnchoredX, right, 0.4).Ease(Easing::OutBack).Delay(0.05);
  TweenTo(matchButton, Property::Scale, 1, 0.4).Ease(Easing::OutBack).Delay(0.15);
}

// What others, the operator or time may have changed.
void HomeHubController::Refresh() {
  Customer& customer = *Customer::Instance();
  CustomerManager& manager = *CustomerManager::Instance();
  manager.UpdateCustomerCurrency();
  if (!customer.prefs.getStartedComplete) manager.OpenReferralWindow();
  AskForLevelRewards();
  CheckLeagueStatus();
  customer.Get<RewardChannels>().Load();
  customer.Get<ResultReports>().SendKept();
  auto& tasks = customer.Get<TasksManager>();
  tasks.SendKept();
  if (!tasks.quests || tasks.AreQuestsExpired()) tasks.GetNewQuests();
  tasks.GetAchievementRewards();
  // Else a match is about to begin with a deck of its own.
  if (!customer.deck || !customer.deck->key.empty()) MatchmakingManager::Instance()->LoadDecks();
  customer.Get<AlertsManager>().HandleUpdatedTasks();
}

// Once its season is over, the player stands somewhere else and may have a reward to claim.
void HomeHubController::CheckLeagueStatus() {
  const int64_t left = SeasonEnd() - world().clock.UtcSeconds();
  if (left > 0) {
    seasonEnd = After(static_cast<double>(left) + Countdown::pause, [this] { CheckLeagueStatus(); });
  } else if (RemoteConfigVariablesManager::GetBoolVariable("leaguesEnabled")) {
    Send<InBackground<LeagueStatusRequest>>();
  }
  ShowLeague();
}

void HomeHubController::FollowLeague() {
  if (SeasonEnd() > world().clock.UtcSeconds()) return CheckLeagueStatus();
  ShowLeague();
  // The same season may go on, where this device's clock is ahead.
  seasonEnd = After(60, [this] { CheckLeagueStatus(); });
}

void HomeHubController::ShowLeague() {
  const auto& tier = Customer::Instance()->Get<LeagueProgress>().currentTier;
  ImageManager::LoadImageForKey(tier ? tier->Asset("circle") : "", leagueBadge);
}

void HomeHubController::AskForLevelRewards() {
  ShowPlayer();
  XPLevelRanksHelper::ReportNewRank();
  CustomerManager::Instance()->GetStatusUser([self = Ref(*this)](bool) {
    if (self) self->ShowPlayer();
  });
}

Routine HomeHubController::Arrive(bool hasShown) {
  Customer& player = *Customer::Instance();
  const bool justNow = WasHereJustNow(player), isNewPlayer = IsFirstVisit(player);
  const bool isFirst = !std::exchange(AppStaticData::Get().homeScreenVisited, true);
  if (!justNow && !isFirst) co_await LeaveForMaintenance();
  // A welcome or the form of a mail's link is open already, and banners tell what has been won before a popup
  // could lie below them.
  co_await Until(IsHomeInSight);
  if (LanguageMessagePopup::ShowOnce()) co_await Until([] { return !AppStaticData::Get().activePopup; });
  if (isNewPlayer && !RemoteConfigVariablesManager::GetBoolVariable("useNewModeSelection"))
    co_return OnboardingCompletePopupController::Open();
  BefriendWhoInvited(player);
  if (!justNow) Send<NonConOwnedRequest>();
  bool& isWelcomeDue = player.Get<QuestsWelcome>().isDue;
  isWelcomeDue |= isNewPlayer;
  for (const HomeArrival& arrival : HomeArrival::All()) {
    if (hasShown) break;
    if (arrival.seldom && (justNow || isNewPlayer || !IsHomeInSight())) continue;
    const Answer<bool> shown;
    arrival.ask(player, shown);
    hasShown = co_await shown;
  }
  if (!hasShown) AnalyticsManager::SendGenericAnalyticsEvent("homescreen_all_clear");
  if (isWelcomeDue) {
    co_await Welcome();
    isWelcomeDue = false;
    co_return;
  }
  // Until their first spin players are shown where the wheel is.
  if (hasShown || PrefsHelper::CheckTutorial("reward_claimed")) co_return;
  const Ref rewards(player.Get<RewardChannels>());  // the player may sign out meanwhile
  co_await Until([rewards] { return rewards && rewards->HourlyReady(); });
  rewardsHandPointer->SetActive(true);
}

// Once the cards have fanned out, and nothing lies over them.
Routine HomeHubController::Welcome() {
  do {
    co_await Seconds(1);
  } while (!IsHomeInSight());
  Templates::Create("Home/WelcomeQuestsBubble", *stage);
}

// The launch screen says why.
Routine HomeHubController::LeaveForMaintenance() {
  PublicDataRequest status;
  co_await status.Fetch();
  using Outcome = PublicDataRequest::Outcome;
  if (status.outcome == Outcome::Maintenance || status.outcome == Outcome::UpdateNeeded)
    world().scenes.Load("AppLaunchScene");
}

void HomeHubController::ShowPlayer() {
  Customer* customer = Customer::Instance();
  if (!customer) return;
  const CustProfile& profile = customer->custProfile;
  nicknameLabel->SetText(customer->ShownNickname());
  if (OpenPackData::Get().Opening()) return;  // what a pack brings isn't told before
  levelLabel->SetText(std::to_string(profile.level));
  rankLabel->SetText(Localised::Of(profile.rank));
  xpNotification->ShowRewards(customer->Get<RewardChannels>().LevelsReady());
  xpFill->SetActive(profile.xpp > 0);
  xpFill->rect.SetAnchors({0, 0}, {std::clamp(static_cast<float>(profile.xpp) / 100, 0.04f, 1.0f), 1});
  if (std::exchange(shownAvatar, profile.avatar) != profile.avatar)
    avatar->LoadAvatarForUser(customer->custId);
}
