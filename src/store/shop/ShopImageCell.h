#pragma once
#include "engine/ui/CellPool.h"

class Countdown;
class Image;
class Text;

// A picture as wide as the shop.
class ShopImageCell : public CellView {
 public:
  void SetData(const std::string& imageName);  // of sprites/Shop; without one its text stays
  void Bind(Binder& bind) override;

 private:
  Ref<Image> cellImage;
  Ref<Object> defaultText;
};

// The name of a part of the shop that ends.
class ShopHeaderCellView : public CellView {
 public:
  void SetData(const std::string& title, int64_t epochSeconds);
  void Bind(Binder& bind) override;

 private:
  Ref<Text> titleLabel;
  Ref<Countdown> countdownLabel;
};
