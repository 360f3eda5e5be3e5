#pragma once
#include <functional>

#include "ui/popups/Popup.h"

class AccountOptions;
class Text;

// Links an e-mail address, a Google or an Apple account to a guest, who keeps everything.
class CreateAccountPopup : public Popup {
 public:
  Ref<Text> titleLabel;         // set by whoever opens the popup
  std::function<void()> block;  // called once an account is linked

  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  Ref<AccountOptions> options;
  void SignedUp();
};
