#pragma once
#include "app/BackendRequest.h"
#include "store/products/RWProduct.h"

struct ShopRequestManager : BackendRequest<std::vector<RWProduct>> {
  // With the hidden ones: those that the shop itself doesn't show.
  explicit ShopRequestManager(bool withHidden = true)
      : BackendRequest((withHidden ? WebRequest::Get("store/products/full/ITC?withOwned=true")
                                   : WebRequest::Get("store/products/ITC"))
                           .Header("version", "2")
                           .Header("apiVersion", "2")) {}
};

struct ShopOrderRequest : BackendRequest<std::vector<ShopCategory>> {
  ShopOrderRequest() : BackendRequest(WebRequest::Get("store/categories/")) {}
};

// Both are sent by the IAPManager alone. The price is the one that the player has seen.
struct PurchaseIntentRequest : BackendRequest<RWPurchase> {
  explicit PurchaseIntentRequest(const RWProduct& product)
      : BackendRequest(Order(product)), product(product) {}
  void Succeeded() override;

 private:
  const RWProduct product;
  static WebRequest Order(const RWProduct& product) {
    WebRequest order = WebRequest::Post("store/purchase/ITC")
                           .Body({{"productId", product.storeId},
                                  {"currencyId", product.CurrencyId()},
                                  {"price", product.currentPrice}});
    return product.ForMoney() ? std::move(order).ChangesNothing() : order;  // money is paid later
  }
};
// Once the platform's store has the money.
struct ConfirmPurchaseRequest : BackendRequest<RWPurchase> {
  explicit ConfirmPurchaseRequest(const std::string& purchaseId)
      : BackendRequest(WebRequest::Post("store/confirm/{}", purchaseId)) {
    goesOn = true;
  }
  void Succeeded() override;
};

// What can be in a product's packs, and how likely it is.
struct PackInfo {
  std::string projection, dropRate;
  template <class V>
  void Members(V&& v) {
    v("projection", projection);
    v("dropRate", dropRate);
  }
};
struct PackInformationRequest : BackendRequest<PackInfo> {
  explicit PackInformationRequest(const std::string& storeId)
      : BackendRequest(WebRequest::Get("store/packInfo/{}", storeId)) {}
};
