#pragma once
#include "ui/overlay/CanvasOverlay.h"

// No invitation to a league game interrupts the player for as long as a screen holds one:
//
//   NotificationBlock undisturbed;
class NotificationBlock {
 public:
  NotificationBlock() {
    if (overlay) overlay->IncreaseNotificationBlockCount();
  }
  ~NotificationBlock() {
    if (overlay) overlay->DecreaseNotificationBlockCount();
  }
  NotificationBlock(const NotificationBlock&) = delete;
  NotificationBlock& operator=(const NotificationBlock&) = delete;

 private:
  const Ref<CanvasOverlay> overlay{CanvasOverlay::Instance()};
};
