#include "links/DeviceNotificationBanner.h"

#include "engine/ui/ComponentTypes.h"
#include "services/Services.h"

namespace {
Registered<DeviceNotificationBanner> registered;
}

void DeviceNotificationBanner::Opened() {
  if (FindMember(notification.data, "link")) closeDelay = 6;  // a mail that the player waits for
  SetText(notification.title, true);
  SetText(notification.text, false);
}

void DeviceNotificationBanner::OnPointerClick(Pointer& pointer) {
  NotificationController::OnPointerClick(pointer);
  Services::Current().notifications.Open(notification.id);
}
