#pragma once
#include "ui/popups/Popup.h"

// Tells the owner of a new account that one is enough. It comes again on the trades screen until it is
// understood.
class MultiAccountWarningPopup : public Popup {
 public:
  MultiAccountWarningPopup() { outlivesScreen = true; }
  static void AccountMade();
  // On the first screen, where players are made: a new one who is no guest sees it before the game begins.
  static void PlayerMade(const std::string& custId);
  static void WelcomePlayer();
  static void Remind();
  void Bind(Binder& bind) override;
  void Opened() override;

 private:
  static std::string Key();  // on the device while the warning is due
  static void Open();
  void UnderstandButtonPressed();
};
