#pragma once
#include "ui/popups/Popup.h"

class Image;
class Localised;

// What coins or gems are good for, below their balance, until the next touch.
class CurrencyTooltip : public Popup {
 public:
  static void Open(const std::string& currency);
  void Bind(Binder& bind) override;

 private:
  Ref<Image> icon;
  Ref<Localised> titleLabel, textLabel;
  Ref<Object> tail, adRewardsButton;
  void AdRewardsPressed();
};
