#include "store/banners/BannerItems.h"

#include "account/CreateAccountPopup.h"
#include "account/CustomerManager.h"
#include "app/AnalyticsManager.h"
#include "app/Localised.h"
#include "engine/core/World.h"
#include "links/DynamicLinkHandler.h"
#include "services/Services.h"
#include "store/products/IAPManager.h"
#include "store/shop/LoadBuyProductView.h"
#include "store/shop/ShopManager.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

enum Action {
  OpenShop = 0,
  OpenShopToo = 2,
  OpenAddress = 3,
  ShowProduct = 5,
  ShowThemes = 6,
  FollowLink = 7
};

void Follow(const std::string& link) {
  const bool invites = link.find("Friends") != link.npos && link.find("sceneTab2") != link.npos;
  if (!invites || !CustomerManager::Instance()->IsGuest()) return DynamicLinkHandler::ParseDynamicLink(link);
  CreateAccountPopup::Open({}, "REGISTER TO UNLOCK REFERRALS!");
}

}  // namespace

void RWBannerItem::Press() const {
  const RWBannerItem item = *this;  // the banners may go with the screen
  if (action >= OpenShop && action <= OpenShopToo) {
    AnalyticsManager::SendGenericAnalyticsEvent("shop_banner_pressed", {{"image", item.asset}});
    ShopManager::Open(RWProduct{.code = item.code}.IsTheme() ? "THEMES" : "");
  } else if (action == OpenAddress) {
    Services::Current().browser.Open(item.url);
  } else if (action == ShowProduct) {
    AnalyticsManager::SendGenericAnalyticsEvent("product_banner_pressed",
                                                {{"product_code", item.code}, {"image", item.asset}});
    LoadBuyProductView::ShowViewWithProductCode(item.code, "home_banner");
  } else if (action == ShowThemes) {
    ShopManager::Open("THEMES");
  } else if (action == FollowLink && !item.url.empty()) {
    Follow(item.url);
  }
}

BannerItems::BannerItems(Customer& player) : player(player) {
  player.Get<IAPManager>().changed.Add(this, [this] { changed(); });
  Services::Current()
      .database.Reference("dc/home/carousel")
      .On(DataEvent::Value, this, [this](const DataSnapshot& banners) {
        heard = true;
        items.clear();
        for (const Json& banner : banners.value) try {
            items.push_back(FromJson<RWBannerItem>(banner));
          } catch (const DataError& error) {
            LogWarning("A banner makes no sense: {}", error.what());
          }
        std::ranges::stable_sort(items, {}, &RWBannerItem::order);
        changed();
      });
}

bool BannerItems::Known() const { return heard && !player.Get<IAPManager>().products.empty(); }

std::vector<RWBannerItem> BannerItems::Live(bool inShop) const {
  std::vector<RWBannerItem> live = items;
  const int64_t now = World::Current().clock.UtcSeconds();
  const auto& shop = player.Get<IAPManager>();
  const bool hasThemes = std::ranges::any_of(shop.ProductsForStore(), &RWProduct::IsTheme);
  std::erase_if(live, [&](const RWBannerItem& item) {
    const RWProduct* product = item.code.empty() ? nullptr : shop.GetProductForCode(item.code);
    return !item.IsLive(now) || (!item.code.empty() && (!product || product->HasEnded())) ||
           (item.action == ShowThemes && !hasThemes) || (inShop && item.action <= OpenShopToo);
  });
  return live;
}
