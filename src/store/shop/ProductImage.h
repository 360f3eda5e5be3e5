#pragma once
#include "engine/core/Object.h"

class Image;
struct RWProduct;

// What a product looks like. The pictures below this object are named as the product's assets, and those that
// it doesn't have are hidden.
struct StoreImage {
  // The game's own pictures begin with "Sprites/", the others are file keys.
  static void Show(Image& view, const std::string& key);
};

class ProductImage : public Component {
 public:
  void Show(const RWProduct& product);
};
