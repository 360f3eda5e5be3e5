#pragma once
#include "ui/popups/Popup.h"

class Text;

// Why a place is still closed, how much is missing, and the shortest way there: `Home/UnlockPanel`.
class UnlockPopup : public Popup {
 public:
  void Bind(Binder& bind) final;

 protected:
  // The bar fills up to its part; without a count there is none.
  void Tell(const std::string& reason, const std::string& count = {}, float part = 0, double seconds = 0.3);
  virtual void GoThere() = 0;

 private:
  Ref<Object> progressBar;
  Ref<Text> progressBarLabel, countLabel;
};
