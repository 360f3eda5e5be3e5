#include "home/prompts/NotificationsPermissionPopup.h"

#include <regex>

#include "account/PrefsHelper.h"
#include "app/AnalyticsManager.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "links/PushNotificationHandler.h"
#include "services/Services.h"

namespace {

Registered<NotificationsPermissionPopup> registered;

constexpr const char* lastPrompted = "lastPrompted";                   // epoch seconds; -1: never again
constexpr const char* interval = "notificationsPopupDisplayInterval";  // days

Preferences& DevicePreferences() { return Services::Current().preferences; }

// Older systems let every app post. "Android OS 13 / API-33 (TP1A)" is 33; 0 when it doesn't say.
int SystemLevel() {
  constexpr const char* known = "android_permissions_prompted";
  if (DevicePreferences().Has(known)) return DevicePreferences().GetInt(known);
  static const std::regex level("API[^ .,0-9]*([0-9]{1,4})");
  std::smatch found;
  if (!std::regex_search(Services::Current().device.operatingSystem, found, level)) return 0;
  DevicePreferences().SetInt(known, std::stoi(found[1]));
  return std::stoi(found[1]);
}

}  // namespace

bool NotificationsPermissionPopup::IsDue() {
  constexpr int firstToAsk = 33;
  constexpr int64_t day = 86'400;
  if (!PrefsHelper::CheckTutorial("reward_claimed")) return false;  // first they are to know what for
  const std::string last = DevicePreferences().GetText(lastPrompted);
  if (last == "-1") return false;
  const int64_t since = World::Current().clock.UtcSeconds() - std::strtoll(last.c_str(), nullptr, 10);
  if (since >= 0 && since < DevicePreferences().GetInt(interval, 1) * day) return false;
  return Services::Current().notifications.permission != Notifications::Permission::Granted &&
         SystemLevel() >= firstToAsk;
}

void NotificationsPermissionPopup::Bind(Binder& bind) {
  bind.Action("AllowNotificationsButtonPressed",
              &NotificationsPermissionPopup::AllowNotificationsButtonPressed);
  bind.Action("SkipButtonPressed", &NotificationsPermissionPopup::SkipButtonPressed);
}

void NotificationsPermissionPopup::Opened() {
  AnalyticsManager::SendGenericAnalyticsEvent("notifications_popup_shown");
}

void NotificationsPermissionPopup::AllowNotificationsButtonPressed() {
  Close();
  PushNotificationHandler::PromptForPushNotifications();
}

void NotificationsPermissionPopup::SkipButtonPressed() {
  Close();
  AnalyticsManager::SendGenericAnalyticsEvent("notifications_popup_skipped");
  SetPromptedValue();
}

void NotificationsPermissionPopup::SetPromptedValue() {
  DevicePreferences().SetText(lastPrompted, std::to_string(World::Current().clock.UtcSeconds()));
  DevicePreferences().SetInt(interval, DevicePreferences().GetInt(interval, 1) == 1 ? 3 : 7);
}
