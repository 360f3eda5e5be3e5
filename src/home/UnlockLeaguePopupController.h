#pragma once
#include "ui/popups/Popup.h"

class Customer;
class Text;

// How many matches it still takes until the leagues open.
class UnlockLeaguePopupController : public Popup {
 public:
  static bool IsOpen(const Customer& player);
  static void OpenLeagues();  // or this popup

  void Bind(Binder& bind) override;
  void Opened() override;

 private:
  Ref<Object> progressBar;
  Ref<Text> progressBarLabel, countLabel;
  void PlayPressed();
};
