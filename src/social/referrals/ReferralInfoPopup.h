#pragma once
#include "ui/popups/Popup.h"

class Text;

// How inviting friends works, and with which code.
class ReferralInfoPopup : public Popup {
 public:
  static void Open(std::function<void()> invites);  // the player wants to
  void Bind(Binder& bind) override;
  void Opened() override;

 private:
  Ref<Object> code;
  Ref<Text> codeLabel;
  std::function<void()> invites;
};
