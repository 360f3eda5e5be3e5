#include "links/DeviceNotificationBanner.h"

#include "engine/ui/ComponentTypes.h"
#include "services/Services.h"

namespace {
Registered<DeviceNotificationBanner> registered;
}

void DeviceNotificationBanner::Opened() {
  constexpr float timeToRead = 6;  // it leads somewhere
  closeDelay = timeToRead;
  SetText(notification.title, true);
  SetText(notification.text, false);
}

void DeviceNotificationBanner::OnPointerClick(Pointer& pointer) {
  NotificationController::OnPointerClick(pointer);
  Services::Current().notifications.Open(notification.id);
}
