#pragma once
#include "store/products/RWProduct.h"
#include "ui/popups/Popup.h"

class Button;
class CanvasGroup;
class Countdown;
class Image;
class PackFan;
class ProductImage;
class Text;

// One product, as large as the screen: what is in it, how likely, what it costs, and what the player has
// then.
class ShopBuyPopupView : public Popup {
 public:
  RWProduct product;
  // In place of opening what was bought.
  std::function<void(const RWPurchase&)> purchaseCallback;
  bool isLevelUpPack = false;  // of a new rank, for a time: closing it asks once more

  void Bind(Binder& bind) override;
  void Awake() override;
  void Opened() override;

 private:
  Ref<PackFan> packFan;
  Ref<ProductImage> theme, bundle, single;
  Ref<Image> glow, currencyIcon, balanceIcon;
  Ref<Text> titleLabel, costLabel, strikethroughLabel, offerLabel, balanceLabel;
  Ref<Object> timerContainer, packInfoButton, oldPrice, offerContainer, balance;
  Ref<Countdown> timerLabel;
  Ref<Button> buyButton;
  std::vector<Ref<Object>> wells;
  bool buying = false;

  void SetData();
  void ShowPicture();
  void ShowBalance();
  void CatalogueChanged();
  void PackInfoButtonPressed();
  void CloseButtonPressed();
  Routine BeginPurchase();
};
