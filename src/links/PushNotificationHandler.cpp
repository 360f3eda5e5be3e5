#include "links/PushNotificationHandler.h"

#include "account/Customer.h"
#include "app/AnalyticsManager.h"
#include "app/AppStaticData.h"
#include "battle/engine/records/GameStaticData.h"
#include "engine/core/World.h"
#include "links/DeviceNotificationBanner.h"
#include "links/DynamicLinkHandler.h"
#include "services/Services.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

constexpr const char* channelNames[] = {"REMINDER", "HOURLY", "DAILY", "CRAFTING"};

std::string PreferenceOf(const std::string& id) { return "notification_" + id; }

struct Due {
  bool listening = false;
  std::vector<DeviceNotification> notifications;  // until a battle is over
};

// Whoever has forgotten the password isn't signed in, and gets mail all the same.
bool IsMail(const DeviceNotification& notification) { return FindMember(notification.data, "link"); }

void ShowDue() {
  if (GameStaticData::InBattle()) return;
  auto& waiting = World::Current().Get<Due>().notifications;
  const bool isPlaying = Customer::Instance();
  for (const DeviceNotification& due : waiting)
    if (isPlaying || IsMail(due))
      CanvasOverlay::Instance()
          ->Notify<DeviceNotificationBanner>("Notifications/DeviceNotificationBanner")
          .notification = due;
  std::erase_if(waiting, [&](const DeviceNotification& due) { return isPlaying || IsMail(due); });
}

// The device itself has shown what came while the game was closed, and who plays needs no reminder to.
void Appeared(const DeviceNotification& notification) {
  constexpr int64_t justNow = 60'000;
  const bool isOld = notification.time < World::Current().clock.UtcNow() - justNow;
  if (isOld || notification.channel == channelNames[static_cast<int>(NotificationChannel::REMINDER)]) return;
  World::Current().Get<Due>().notifications.push_back(notification);
  ShowDue();
}

}  // namespace

void PushNotificationHandler::Listen() {
  if (std::exchange(World::Current().Get<Due>().listening, true)) return;
  Notifications& notifications = Services::Current().notifications;
  notifications.opened.Add(&Opened);
  notifications.appeared.Add(&Appeared);
  World::Current().scenes.activeChanged.Add([](const std::string&, const std::string&) { ShowDue(); });
}

void PushNotificationHandler::ScheduleNotificationWithEpoch(int64_t epochMilliseconds, const std::string& id,
                                                            const std::string& title, const std::string& body,
                                                            const std::string& subtitle,
                                                            NotificationChannel channel) {
  Services& services = Services::Current();
  CancelNotification(id);
  if (services.notifications.permission != Notifications::Permission::Granted) return;
  const int64_t number =
      services.notifications.Schedule({.time = epochMilliseconds,
                                       .title = title,
                                       .text = subtitle.empty() ? body : subtitle + ". " + body,
                                       .channel = channelNames[static_cast<int>(channel)]});
  services.preferences.SetTime(PreferenceOf(id), number);
}

void PushNotificationHandler::CancelNotification(const std::string& id) {
  Services& services = Services::Current();
  const std::string key = PreferenceOf(id);
  if (!services.preferences.Has(key)) return;
  services.notifications.Cancel(services.preferences.GetTime(key));
  services.preferences.Delete(key);
}

void PushNotificationHandler::CancelAll(NotificationChannel channel) {
  Notifications& notifications = Services::Current().notifications;
  const std::vector<DeviceNotification> scheduled = notifications.Scheduled();
  for (const DeviceNotification& one : scheduled)
    if (one.channel == channelNames[static_cast<int>(channel)]) notifications.Cancel(one.id);
}

void PushNotificationHandler::PromptForPushNotifications() {
  Services& services = Services::Current();
  AnalyticsManager::SendGenericAnalyticsEvent("notifications_prompted");
  if (services.notifications.Ask() == Notifications::Permission::Granted) {
    AnalyticsManager::SendGenericAnalyticsEvent("notifications_accepted");
    TagPlayer();
  } else {
    AnalyticsManager::SendGenericAnalyticsEvent("notifications_denied");
    services.preferences.SetText("lastPrompted", "-1");
  }
}

void PushNotificationHandler::TagPlayer() {
  Notifications& notifications = Services::Current().notifications;
  const Customer* customer = Customer::Instance();
  if (customer && notifications.permission == Notifications::Permission::Granted)
    notifications.SetTag("cid", customer->custId);
}

// The next player has nothing to do with them.
void PushNotificationHandler::ClearForLogout() {
  Services::Current().notifications.RemoveTag("cid");
  Services::Current().notifications.Clear();
  World::Current().Get<Due>().notifications.clear();
}

void PushNotificationHandler::Opened(const DeviceNotification& notification) {
  if (DynamicLinkHandler::Waits([notification] { Opened(notification); })) return;
  if (IsMail(notification))
    return DynamicLinkHandler::ParseDynamicLink(ValueOr(notification.data, "link", ""));
  AppStaticData& app = AppStaticData::Get();
  DynamicLinkHandler& links = DynamicLinkHandler::Get();
  const std::string& channel = notification.channel;
  if (channel == "HOURLY") {
    app.rewardsTabIndex = 0;
    links.GoTo("HomeScreen");
  } else if (channel == "DAILY") {
    links.GoTo("ShopScene");
  } else if (channel == "CRAFTING") {
    app.collectionTabIndex = 3;
    links.GoTo("CollectionScene");
  }
  const Json& data = notification.data;
  if (const int action = ValueOr(data, "pnAction", 0); action >= 1 && action <= 4) {
    links.Act(static_cast<DynamicLinkHandler::Action>(action), ValueOr(data, "pnData", ""),
              ValueOr(data, "metadata", ""));
  }
  // The kinds of alerts: 8 to 11 are about a trade, 12 a friend request, 13 an accepted one.
  const int alert = ValueOr(data, "action", 0);
  if (alert >= 8 && alert <= 11) {
    app.deepLinkListingID = ValueOr(data, "lid", "");
    links.GoTo("HomeScreen");
  } else if (alert == 12 || alert == 13) {
    app.sceneTab = 0;
    app.friendTabindex = alert == 12 ? 1 : 0;
    links.GoTo("FriendsScene");
  }
}
