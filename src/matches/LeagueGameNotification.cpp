#include "matches/LeagueGameNotification.h"

#include "account/CustomerManager.h"
#include "app/AnalyticsManager.h"
#include "app/ShownName.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"
#include "matches/MatchmakingManager.h"
#include "services/Services.h"
#include "social/avatars/AvatarHelper.h"
#include "ui/audio/Sounds.h"

namespace {
Registered<LeagueGameNotification> registered;
constexpr double timeToAnswer = 10, timeToRead = 3;
}  // namespace

void LeagueGameNotification::Bind(Binder& bind) {
  bind("container", container)("topInfoContainer", topInfoContainer)("buttons", buttons);
  bind("avatar", avatarHelper)("titleLabel", titleLabel)("subtitleLabel", subtitleLabel);
  bind.Action("AcceptGameNotificationButtonPressed",
              &LeagueGameNotification::AcceptGameNotificationButtonPressed);
  bind.Action("CloseGameNotificationButtonPressed", &LeagueGameNotification::CloseNotification);
  bind.Action("DoNotDisturbButtonPressed", &LeagueGameNotification::DoNotDisturbButtonPressed);
}

void LeagueGameNotification::Offer(const std::string& room, const std::string& custId,
                                   const std::string& nickname) {
  roomName = room;
  titleLabel->SetText(ShownNameOfPeer(nickname));
  avatarHelper->LoadAvatarForUser(custId);
}

void LeagueGameNotification::Start() {
  Sounds::Play("Notification");
  const float strip = 0.8f * topInfoContainer->rect.Height();
  container->rect.SetAnchoredPosition({world().ScreenSize().x, container->rect.AnchoredPosition().y});
  TweenTo(container, Property::AnchoredX, 0, 0.3).Ease(Easing::Linear).OnComplete([this, strip] {
    TweenTo(topInfoContainer, Property::AnchoredY, strip, 0.2).Relative().Ease(Easing::Linear);
    closing = After(timeToAnswer, [this] { CloseNotification(); });
  });
}

void LeagueGameNotification::Update() {
  if (IsOneOf(world().scenes.Active(), "GameSearchScene", "GameScene", "FriendChallengeDecksScene",
              "AppLaunchScene")) {
    joining = nullptr;  // the search may have taken the match up
    object().Destroy();
  }
}

// Nobody is left to take the player to the match.
void LeagueGameNotification::OnDestroy() {
  if (joining && joining == GameStaticData::gameConfig && !world().HasQuit())
    MatchmakingManager::Instance()->AbandonGame();
}

void LeagueGameNotification::CloseNotification() {
  closing.Cancel();
  TweenTo(container, Property::AnchoredX, world().ScreenSize().x, 0.2)
      .Ease(Easing::Linear)
      .OnComplete([this] { object().Destroy(); });
}

void LeagueGameNotification::AcceptGameNotificationButtonPressed() {
  AnalyticsManager::SendGenericAnalyticsEvent("matchmaking_notification_pressed");
  buttons->SetActive(false);
  closing.Cancel();
  CustomerManager::Instance()->SetOnlineStatus(OnlineStatus::Busy);  // no friend comes in between
  const Answer<std::string> joined = MatchmakingManager::Instance()->JoinLeagueRoom(roomName);
  joining = GameStaticData::gameConfig;
  joined.Then(this, [this](const std::string& problem) { Joined(problem); });
}

void LeagueGameNotification::Joined(const std::string& problem) {
  const auto match = std::exchange(joining, nullptr);
  if (problem.empty()) {
    AnalyticsManager::SendGenericAnalyticsEvent("matchmaking_notification_joined_game");
    MatchmakingManager::Instance()->GoToDecks();
    return object().Destroy();
  }
  AnalyticsManager::SendGenericAnalyticsEvent("matchmaking_notification_error", {{"error_message", problem}});
  if (match == GameStaticData::gameConfig) MatchmakingManager::Instance()->AbandonGame();
  closing = After(timeToRead, [this] { CloseNotification(); });
  subtitleLabel->SetText(problem);
  titleLabel->color = Theme::Get().ColorOf("danger");
}

// Until the player chooses otherwise in the settings.
void LeagueGameNotification::DoNotDisturbButtonPressed() {
  CustomerManager* manager = CustomerManager::Instance();
  Services::Current().preferences.SetInt(manager->customer->custId + "_online_status",
                                         static_cast<int>(OnlineStatus::DoNotDisturb));
  manager->SetOnlineStatus(OnlineStatus::DoNotDisturb);
  CloseNotification();
}
