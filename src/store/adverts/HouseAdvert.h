#pragma once
#include "ui/popups/Popup.h"

class Text;

// The game's own advert. It closes by itself.
class HouseAdvert : public Popup {
 public:
  int seconds = 3;
  void Bind(Binder& bind) override;
  void Opened() override;
  void BackPressed() override {}  // it pays for being seen to its end

 private:
  Ref<Text> countdownLabel;
  Routine CountDown();
};
