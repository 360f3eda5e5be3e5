#include "store/shop/ShopImageCell.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "ui/widgets/Countdown.h"

namespace {
Registered<ShopImageCell> picture;
Registered<ShopHeaderCellView> header;
}  // namespace

void ShopImageCell::Bind(Binder& bind) { bind("cellImage", cellImage)("defaultText", defaultText); }

void ShopImageCell::SetData(const std::string& imageName) {
  if (imageName.empty() || imageName == "cell_image_ownAllThemes") return;
  cellImage->SetSprite("Shop/" + imageName);
  cellImage->object().SetActive(true);
  defaultText->SetActive(false);
}

void ShopHeaderCellView::Bind(Binder& bind) {
  bind("titleLabel", titleLabel)("countdownLabel", countdownLabel);
}

void ShopHeaderCellView::SetData(const std::string& title, int64_t epochSeconds) {
  titleLabel->SetText(title);
  countdownLabel->To(epochSeconds);
}
