#pragma once
#include <optional>

#include "engine/ui/Text.h"
#include "ui/images/TarvoRawImage.h"

// An amount of a currency, as lists of rewards hold it: both are decimal numbers.
struct TQCurrencyCardOld {
  std::string currency, quantityString;
};

// A reward of coins, gems or the like, shown as a card among cards.
//
//   <Template src="Cards/CurrencyCardManager" id="reward" size="240 370"/>
//   reward->SetCurrencyAndQuantity(Currency::gems, "50");
class CurrencyCardManager : public Component {
 public:
  Ref<TarvoRawImage> frontImage;
  Ref<Text> frontText;
  Ref<Object> container;  // all that is seen
  Ref<Object> banner;     // for cards of a starter pack
  int currencyID = 0, quantity = 0;

  virtual void SetCurrencyAndQuantity(const std::string& currency, const std::string& quantityString);
  void SetData(const std::optional<TQCurrencyCardOld>& card);  // none hides it
  void SetCurrencyCardImageForTheme();

  void Bind(Binder& bind) override;
  void OnEnable() override { SetCurrencyCardImageForTheme(); }
  void OnRectChanged() override;

 private:
  std::string filekey;  // of the picture to be loaded when the card is shown
  std::string currency;

  void PlaceLabel(bool atBottom);
  void ShowLabel();
  void FindPicture();
};
