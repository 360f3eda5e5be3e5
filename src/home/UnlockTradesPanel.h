#pragma once
#include "ui/popups/UnlockPopup.h"

// How far it is to the rank from which on players trade.
class UnlockTradesPanel : public UnlockPopup {
 public:
  static void OpenTrades();  // or what is missing for them

  void Opened() override;

 private:
  void GoThere() override;
};
