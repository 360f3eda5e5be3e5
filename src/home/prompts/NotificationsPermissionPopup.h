#pragma once
#include "ui/popups/Popup.h"

// Says what notifications are good for, before the system asks. Whoever skips it is asked again after a day,
// then after three, then each week.
class NotificationsPermissionPopup : public Popup {
 public:
  static bool IsDue();

  void Bind(Binder& bind) override;
  void Opened() override;

 private:
  void AllowNotificationsButtonPressed();
  void SkipButtonPressed();
  static void SetPromptedValue();
};
