#include "store/shop/ProductImage.h"

#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "store/products/RWProduct.h"
#include "ui/images/ImageManager.h"

namespace {
Registered<ProductImage> registered;
}  // namespace

void ProductImage::Show(const RWProduct& product) {
  for (Image* image : object().GetAllInChildren<Image>()) {
    const std::string* asset = product.assets.Find(image->object().name);
    image->object().SetActive(asset);
    if (asset) StoreImage::Show(*image, *asset);
  }
}

void StoreImage::Show(Image& view, const std::string& key) {
  constexpr std::string_view shipped = "Sprites/";
  if (key.starts_with(shipped)) return ImageManager::ShowShipped(view, key.substr(shipped.size()));
  ImageManager::LoadImageForKey(key + "_r", &view);
}
