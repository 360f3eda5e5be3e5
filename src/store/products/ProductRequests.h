#pragma once
#include "app/BackendRequest.h"

// What the shop sells for coins and gems.

struct RWProduct {
  std::string storeId;  // names it in a purchase
  std::string title;
  std::string currencyDescription;  // of the price
  int64_t currentPrice = 0;
  // Of its attributes:
  std::string categoryV2 = "Theme";
  std::string generatorCurrencyId;  // the generator that it gives
  int64_t order = 0;                // in every list

  std::string CurrencyId() const { return currencyDescription == "Gems" ? "4000" : "0"; }
  void SetAttributes(const Json& attributes);
  template <class V>
  void Members(V&& v) {
    v("storeId", storeId);
    v("localeTitleLong", title);
    v("currencyDescription", currencyDescription);
    v("storePriceCurrent", currentPrice);
    v.Setter("attributes", [this](Json attributes) { SetAttributes(attributes); });
  }
};

struct RWPurchaseCurrency {
  std::string id;
  int qty = 0;
  template <class V>
  void Members(V&& v) {
    v("id", id);
    v("qty", qty);
  }
};

struct RWPurchaseProducts {
  std::vector<RWPurchaseCurrency> currency;
  template <class V>
  void Members(V&& v) {
    v("currency", currency);
  }
};

struct RWPurchase {
  std::string purchaseId;
  RWPurchaseProducts products;
  template <class V>
  void Members(V&& v) {
    v("purchaseId", purchaseId);
    v("products", products);
  }
};

// Also those that the shop itself doesn't show.
struct AllProductsRequest : BackendRequest<std::vector<RWProduct>> {
  AllProductsRequest() : BackendRequest(WebRequest::Get("store/products/full/ITC")) {}
};

struct PurchaseIntentRequest : BackendRequest<RWPurchase> {
  explicit PurchaseIntentRequest(const RWProduct& product)
      : BackendRequest(WebRequest::Post("store/purchase/ITC")
                           .Body({{"productId", product.storeId}, {"currencyId", product.CurrencyId()}})),
        product(product) {}
  void Succeeded() override;

 private:
  const RWProduct product;
};
