#pragma once
#include "engine/core/Object.h"
#include "store/products/RWProduct.h"

class Button;
class Countdown;
class Image;
class Panel;
class ProductImage;
class Text;

// One product, with its price, its ribbon or the time that is left for it. "Shop/ShopCell" stands in rows,
// "Shop/ShopOffer" has one of its own.
class ShopCellV2 : public Component {
 public:
  RWProduct shopProduct;
  bool hasRoom = false;    // for wider ribbons
  bool buysAtOnce = true;  // where the operator wants it so; else `pressed` decides
  Event<const RWProduct&> pressed;

  void SetData(const RWProduct& product);
  void SetText(const std::string& shopItemString);  // words in a product's place
  void Light(const std::string& ribbon);            // this is the one to take; empty: it isn't

  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  Ref<Panel> panel;
  Ref<Button> cellButton, buyButton;
  Ref<ProductImage> productImage, themeImage;
  Ref<Image> glow, currencyIcon, bannerImage, timerRibbon;
  Ref<Text> titleLabel, descriptionLabel, costLabel, strikethroughLabel, bannerLabel, offerLabel;
  Ref<Object> oldPrice, offerContainer, timerContainer, golden;
  Ref<Countdown> timerLabel;

  void SetupBannerUI();
  void ShowBanner(const std::string& style, const std::string& text);
  void Buy();
  void SetInteractable(bool can);
};
