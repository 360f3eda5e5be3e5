#pragma once
#include "engine/ui/ListView.h"
#include "store/banners/BannerItems.h"

class PageCarousel;
class TarvoRawImage;
class Text;

// The operator's banners, one at a time. Hidden while there is none.
class ScrollingBannerViewController : public Component, public ListSource {
 public:
  int GetNumberOfCells(ListView&) override { return static_cast<int>(bannerItemsArray.size()); }
  float GetCellViewSize(ListView& list, int) override { return list.object().rect.Width(); }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<ListView> scroller;
  Ref<PageCarousel> carousel;
  std::vector<RWBannerItem> bannerItemsArray;
  bool inShop = false;
  void Show();
};

class ShopScrollingBannerCell : public CellView {
 public:
  void SetData(const RWBannerItem& item);
  void Bind(Binder& bind) override;

 private:
  RWBannerItem bannerItem;
  Ref<TarvoRawImage> bgImage;
  Ref<Text> bannerText, offerLabel;
  Ref<Object> offerContainer;
};
