#include "store/banners/ScrollingBannerViewController.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "app/Numbers.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "store/products/IAPManager.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/widgets/PageCarousel.h"

namespace {
Registered<ScrollingBannerViewController> registered;
Registered<ShopScrollingBannerCell> cell;
}  // namespace

void ScrollingBannerViewController::Bind(Binder& bind) {
  bind("scroller", scroller)("pages", carousel);
  bind.Value("inShop", inShop);
}

void ScrollingBannerViewController::Start() {
  Customer* player = Customer::Instance();
  if (!player) return;
  scroller->SetSource(*this);
  player->Get<BannerItems>().changed.Add(this, &ScrollingBannerViewController::Show);
  Show();
}

void ScrollingBannerViewController::Show() {
  const auto& items = Customer::Instance()->Get<BannerItems>();
  bannerItemsArray = items.Live(inShop);
  object().SetActive(!bannerItemsArray.empty() || !items.Known());  // nothing moves when they come
  carousel->Show(static_cast<int>(bannerItemsArray.size()));
}

CellView* ScrollingBannerViewController::GetCellView(ListView& list, int dataIndex, int) {
  auto& page = list.TakeCell<ShopScrollingBannerCell>("Banners/Banner");
  page.SetData(bannerItemsArray[static_cast<size_t>(dataIndex)]);
  return &page;
}

void ShopScrollingBannerCell::Bind(Binder& bind) {
  bind("bgImage", bgImage)("bannerText", bannerText)("offerContainer", offerContainer)("offerLabel",
                                                                                       offerLabel);
  bind.Action("BannerPressed", [this](Object&) { bannerItem.Press(); });
}

void ShopScrollingBannerCell::SetData(const RWBannerItem& item) {
  bannerItem = item;
  bannerText->SetText(Localised::Of(item.banner_text));
  ImageManager::LoadImageForKey(item.asset, bgImage);
  Customer* player = Customer::Instance();  // gone while the screen of who has signed out closes
  const RWProduct* product = player ? player->Get<IAPManager>().GetProductForCode(item.code) : nullptr;
  const int discount = product ? PriceTexts::DiscountOf(*product) : 0;
  offerContainer->SetActive(discount > 0);
  offerLabel->SetText(Numbers::Percent(-discount));
}
