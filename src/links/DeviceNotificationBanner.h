#pragma once
#include "services/Notifications.h"
#include "ui/overlay/NotificationController.h"

// A notification that is due while the player is in the game. A tap leads to what it is about.
class DeviceNotificationBanner : public NotificationController {
 public:
  DeviceNotification notification;  // set before its turn comes

  DeviceNotificationBanner() { closeDelay = 5; }
  void Opened() override;
  void OnPointerClick(Pointer& pointer) override;
};
