#pragma once
#include "ui/popups/UnlockPopup.h"

class Customer;

// How many matches it still takes until the leagues open.
class UnlockLeaguePopupController : public UnlockPopup {
 public:
  static bool IsOpen(const Customer& player);
  static void OpenLeagues();  // or this popup

  void Opened() override;

 private:
  void GoThere() override;
};
