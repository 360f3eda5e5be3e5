#include "links/DeviceNotificationBanner.h"

#include "engine/ui/ComponentTypes.h"
#include "services/Services.h"

namespace {
Registered<DeviceNotificationBanner> registered;
}

void DeviceNotificationBanner::Opened() {
  SetText(notification.title, true);
  SetText(notification.text, false);
}

void DeviceNotificationBanner::OnPointerClick(Pointer& pointer) {
  NotificationController::OnPointerClick(pointer);
  Services::Current().notifications.Open(notification.id);
}
