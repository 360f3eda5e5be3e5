#pragma once
#include <string>

#include "ui/popups/Popup.h"

class Button;
class Text;
class TextField;

// Takes a promo code, from the player or from a link.
class RedeemCodeView : public Popup {
 public:
  static RedeemCodeView& Open(const std::string& code = {});
  std::function<void()> afterPacks;  // called when the player leaves those that the code has brought
  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  Ref<TextField> codeField;
  Ref<Button> redeemButton;
  Ref<Text> messageLabel;

  void RedeemPressed();
  void Tell(const std::string& problem);
};
