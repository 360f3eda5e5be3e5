#pragma once
#include "ui/popups/Popup.h"

class Text;

// Greets a new player in the language that the game has found on the device, and offers another one.
class LanguageMessagePopup : public Popup {
 public:
  static bool ShowOnce();  // false when there is nothing to tell

  void Bind(Binder& bind) override;
  void Opened() override;

 private:
  Ref<Text> titleLabel;
};
