#pragma once
#include "engine/core/Answer.h"
#include "ui/popups/Popup.h"

class Text;

// What an offer costs, before it goes out or is accepted; for where the button doesn't say so already.
class TradeConfirmPopupView : public Popup {
 public:
  static Answer<bool> Ask(bool creating);
  void Bind(Binder& bind) override;
  void Opened() override;
  void Hidden() override { accepted(false); }

 private:
  static constexpr int tradeCost = 1;
  Ref<Text> headerLabel, costLabel, balanceLabel, acceptLabel;
  Ref<Object> proLabel, token;
  Answer<bool> accepted;
  void AcceptPressed();
};
