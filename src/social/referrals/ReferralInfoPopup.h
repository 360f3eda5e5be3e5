#pragma once
#include "ui/popups/Popup.h"

// How inviting friends works.
class ReferralInfoPopup : public Popup {
 public:
  std::function<void()> invites;  // the player wants to

  void Bind(Binder& bind) override;
};
