#pragma once
#include "ui/popups/Popup.h"

// How inviting friends works.
class ReferralInfoPopup : public Popup {
 public:
  static void Open(std::function<void()> invites);  // the player wants to
  void Bind(Binder& bind) override;

 private:
  std::function<void()> invites;
};
