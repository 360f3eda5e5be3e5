#pragma once
#include "ui/popups/Popup.h"

class LoadingBarView;

// Fetches all cards anew, with a bar that tells how far it is, and goes.
class UpdatingPopup : public Popup {
 public:
  static void Open();
  void Bind(Binder& bind) override;
  void Opened() override { StartRoutine(FetchCards()); }

 private:
  Ref<LoadingBarView> loadingBar;
  Routine FetchCards();
};
