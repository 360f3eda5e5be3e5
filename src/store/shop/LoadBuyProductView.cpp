#include "store/shop/LoadBuyProductView.h"

#include "account/Currency.h"
#include "account/Customer.h"
#include "app/AnalyticsManager.h"
#include "app/Localised.h"
#include "store/products/IAPManager.h"
#include "store/shop/NotEnoughCurrencyView.h"
#include "store/shop/ShopBuyPopupView.h"
#include "ui/overlay/LoadingView.h"

namespace {

Answer<bool> Find(const std::string& code, std::function<void(const RWProduct&)> found) {
  const Answer<bool> known;
  Customer::Instance()->Get<IAPManager>().GetProductForCodeAsync(code).Then(
      CanvasOverlay::Instance(),
      [loading = LoadingView(), found = std::move(found), known](const IAPManager::Offer& offer) {
        if (offer.product) {
          found(*offer.product);
        } else if (!offer.whyNone.empty()) {
          CanvasOverlay::ShowErrorMessage(offer.whyNone);
        }
        known(offer.product.has_value());
      });
  return known;
}

}  // namespace

ShopBuyPopupView& LoadBuyProductView::ShowViewWithProduct(const RWProduct& product,
                                                          const std::string& location) {
  const char* currency = product.ForMoney()                        ? "real_money"
                         : product.CurrencyId() == Currency::coins ? "coins"
                                                                   : "gems";
  AnalyticsManager::ProductViewed(product.title, product.storeId, currency, location);
  auto& popup = CanvasOverlay::Instance()->Open<ShopBuyPopupView>("Shop/ShopBuyPopupView");
  popup.product = product;
  return popup;
}

Answer<bool> LoadBuyProductView::ShowViewWithProductCode(const std::string& code,
                                                         const std::string& location) {
  return Find(code, [location](const RWProduct& product) { ShowViewWithProduct(product, location); });
}

Answer<bool> LoadBuyProductView::PurchaseProduct(const std::string& code) {
  return Find(code, &LoadBuyProductView::BeginPurchase);
}

void LoadBuyProductView::BeginPurchase(const RWProduct& product) {
  if (!CheckUserHasEnoughCurrencyForProduct(product)) return;
  Customer::Instance()->Get<IAPManager>().PurchaseProduct(product).Then(
      CanvasOverlay::Instance(), [product](const std::optional<RWPurchase>& purchase) {
        if (purchase) IAPManager::HandlePurchase(*purchase, product);
      });
}

bool LoadBuyProductView::CheckUserHasEnoughCurrencyForProduct(const RWProduct& product) {
  const Customer* player = Customer::Instance();
  if (product.ForMoney() || !player) return true;
  const std::string currency = product.CurrencyId();
  if (product.currentPrice <= (currency == Currency::coins ? player->coinCount : player->gemCount))
    return true;
  CanvasOverlay::Instance()
      ->Open<NotEnoughCurrencyView>("Shop/NotEnoughCurrencyView")
      .SetupCellsForCurrency(currency, product.currentPrice);
  return false;
}
