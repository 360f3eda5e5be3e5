#pragma once
#include "engine/core/Object.h"

class CardManagerView;
class ProductImage;
struct RWProduct;

// A pack before three of the cards that may be in it.
class PackFan : public Component {
 public:
  void Show(const RWProduct& pack);
  void Bind(Binder& bind) override;

 private:
  Ref<CardManagerView> leftCard, middleCard, rightCard;
  Ref<ProductImage> packImage;
};
