#pragma once
#include "engine/ui/ListView.h"
#include "store/shop/ShopCellV2.h"

class Countdown;
class TarvoRawImage;

// A row of products side by side, or an offer with a row of its own.
class ShopCellView : public CellView {
 public:
  Event<const RWProduct&> pressed;
  // Fewer than `perRow` leave the rest of it free.
  void SetData(const std::vector<RWProduct>& products, int perRow);

  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  std::vector<Ref<ShopCellV2>> rowCellViews;
};

// The operator's banners, as a row of the shop.
class ShopBannerCellController : public CellView {};

// Today's reward, or how long it is until the next one; leads to the track of the days.
class ShopDailyRewardCell : public CellView {
 public:
  void Bind(Binder& bind) override;
  void Awake() override;
  void RefreshCellView() override;

 private:
  Ref<TarvoRawImage> rewardImage;
  Ref<Object> ready, waiting, handPointer;
  Ref<Countdown> countdown;
};

// The name of a part of the shop.
class ShopHeaderCellViewV2 : public CellView {
 public:
  Event<> infoPressed;
  void SetupHeaderCell(const ShopCategory& category, const std::string& hint, bool hasInfo);
  void Bind(Binder& bind) override;

 private:
  Ref<Image> headerBackground, headerIcon;
  Ref<Text> titleLabel, hintLabel;
  Ref<Object> infoButton;
};
