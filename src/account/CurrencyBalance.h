#pragma once
#include <cstdint>
#include <string>

#include "account/Currency.h"
#include "engine/core/Object.h"
#include "engine/core/Tween.h"

class Image;
class Text;

// One of the player's balances, kept current: the number counts on to its new value.
//
//   <Template src="CurrencyBalance" currency="4000"/>
class CurrencyBalance : public Component {
 public:
  void Show(int64_t amount);                  // without a player
  static std::string Format(int64_t amount);  // "12,345", "1.2M"

  void Bind(Binder& bind) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  Ref<Text> label;
  Ref<Image> icon;
  std::string currency = Currency::coins;
  int64_t balance = 0, shown = 0;  // the second is on its way to the first
  Tween counting;
  void Refresh(bool counts);
};
