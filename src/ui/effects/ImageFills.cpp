/*
 * Spreads one fill amount over the images below an object, either the same to each or one image
 * after another. Awake gathers the images, and the setters and getters work on that list. The
 * chain also keeps the first order and origins, so that its direction can be turned round and
 * restored.
 */
#include "ui/effects/ImageFills.h"

#include "engine/data/Log.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<MultipleImagesFill> multiple;
Registered<ImageFillChain> chain;

std::vector<Ref<Image>> ImagesBelow(const Object& object) {
  std::vector<Ref<Image>> images;
  for (Image* image : object.GetAllInChildren<Image>()) {
    // Images drawn whole are left out, so they take up no share of a chain.
    if (image->fill != Image::Fill::Whole) images.emplace_back(image);
  }
  return images;
}

Image::Origin Opposite(Image::Origin origin) {
  using O = Image::Origin;
  static constexpr O opposites[] = {O::Right,       O::Bottom,     O::Left,    O::Top,
                                    O::BottomRight, O::BottomLeft, O::TopLeft, O::TopRight};
  // The table is indexed by the value of the origin, so its order has to follow that of the enum.
  return opposites[static_cast<size_t>(origin)];
}
}  // namespace

void MultipleImagesFill::Awake() { images = ImagesBelow(object()); }

float MultipleImagesFill::GetFillAmount() const {
  // SetFillAmount gives them the same amount, so the first speaks for the rest.
  if (!images.empty()) return images.front()->fillAmount;
  LogWarning("Requested fill amount but no images are assigned to be MultipleImageFill");
  return 0;
}

void MultipleImagesFill::SetFillAmount(float fillAmount) {
  for (const auto& image : images) image->fillAmount = fillAmount;
}

void ImageFillChain::Awake() {
  images = originalOrder = ImagesBelow(object());
  originalOrigins.clear();
  for (const auto& image : images) originalOrigins.push_back(image->origin);
}

float ImageFillChain::GetFillAmount() const {
  float sum = 0;
  for (const auto& image : images) sum += image->fillAmount;
  return images.empty() ? 0 : sum / static_cast<float>(images.size());
}

void ImageFillChain::SetFillAmount(float fillAmount) {
  float left = fillAmount * static_cast<float>(images.size());
  // Each image takes up to 1 of what is left. Four images at 0.6 share 2.4 and get 1, 1, 0.4 and
  // 0.
  for (const auto& image : images) image->fillAmount = std::clamp(left--, 0.0f, 1.0f);
}

void ImageFillChain::ReverseFillDirection() {
  std::reverse(images.begin(), images.end());
  // Turning the order is not enough: each piece must also fill from its other side for the path to
  // run on without a jump.
  for (const auto& image : images) image->origin = Opposite(image->origin);
}

void ImageFillChain::ResetFillDirection() {
  images = originalOrder;
  // The origins were stored in the original order, so the list has to be restored before them.
  for (size_t i = 0; i < images.size(); ++i) images[i]->origin = originalOrigins[i];
}
