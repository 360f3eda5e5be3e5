#pragma once
#include <cstdint>
#include <string>

struct DeviceNotification;

enum class NotificationChannel { REMINDER = 0, HOURLY = 1, DAILY = 2, CRAFTING = 3 };

// Schedules the game's reminders and takes the player to what a notification is about.
class PushNotificationHandler {
 public:
  // Once, at start-up.
  static void Listen();

  static void ScheduleNotificationWithEpoch(int64_t epochMilliseconds, const std::string& id,
                                            const std::string& title, const std::string& body,
                                            const std::string& subtitle, NotificationChannel channel);
  static void CancelNotification(const std::string& id);
  static void CancelAll(NotificationChannel channel);  // that are still to come
  // Asks for the permission to post, and then tells the push service who plays.
  static void PromptForPushNotifications();
  // The push tag "cid" names the player; nothing happens without the permission.
  static void TagPlayer();
  static void ClearForLogout();

 private:
  static void Opened(const DeviceNotification& notification);
};
