#pragma once
#include "ui/popups/Popup.h"

// What adverts may know of the player. Where the operator's settings ask for a choice, there is none before
// it.
class AdConsent : public Popup {
 public:
  static bool IsRequired();
  // The player has chosen, or needn't. Otherwise asks, and `then` goes on after the choice.
  static bool IsGiven(std::function<void()> then);
  static void ShowForm(std::function<void()> then = {});

  void Bind(Binder& bind) override;

 private:
  std::function<void()> then;
};
