#pragma once
#include "ui/popups/Popup.h"

class Text;

// What is missing until a player may trade. What is done has a tick.
class UnlockTradingPopupController : public Popup {
 public:
  static void Open(std::function<void()> plays);  // the way to a match that counts
  static std::string NextStep();

  void Bind(Binder& bind) override;
  void Opened() override;

 private:
  struct Section {
    Ref<Object> whole, tick;
    void Show(bool done) const;
  };
  Section playGame, createAccount, reachLevel, confirmEmail;
  Ref<Text> levelLabel, emailLabel;
  Ref<Object> createAccountButton, sendMailButton, playButton;
  std::function<void()> plays;
  void Refresh();
};
