#include "store/shop/LoadBuyProductView.h"

#include "account/Currency.h"
#include "account/Customer.h"
#include "app/AnalyticsManager.h"
#include "store/products/IAPManager.h"
#include "store/shop/NotEnoughCurrencyView.h"
#include "store/shop/ShopBuyPopupView.h"
#include "ui/overlay/LoadingView.h"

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
  const Answer<bool> shown;
  CanvasOverlay* overlay = CanvasOverlay::Instance();
  Customer::Instance()->Get<IAPManager>().GetProductForCodeAsync(code).Then(
      overlay, [loading = LoadingView(), location, shown](const std::optional<RWProduct>& product) {
        if (product) ShowViewWithProduct(*product, location);
        shown(product.has_value());
      });
  return shown;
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
