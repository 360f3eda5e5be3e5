#pragma once
#include "ui/popups/Popup.h"

class Customer;

// Asks a player who has won some matches for a word in the store, and whoever doesn't want to for a word to
// us.
class AppStoreReviewPopup : public Popup {
 public:
  static bool IsDue(const Customer& player);

  void Bind(Binder& bind) override;

 private:
  Ref<Object> question, emailInsteadPopup;
  void ReviewAppButtonPressed();
  void NotNowButtonPressed();
  void ShowEmailView();
  void Finish(bool forGood);
};
