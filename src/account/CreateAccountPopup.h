#pragma once
#include <functional>

#include "ui/popups/Popup.h"

class AccountOptions;
class Text;

// Links an e-mail address, a Google or an Apple account to a guest, who keeps everything.
class CreateAccountPopup : public Popup {
 public:
  // `linked` is called once there is an account.
  static void Open(std::function<void()> linked = {}, const std::string& title = "Keep your cards safe");

  Ref<Text> titleLabel;

  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  std::function<void()> block;
  bool wasGuest = true;  // else another way to sign in is added
  Ref<AccountOptions> options;
  void SignedUp();
};
