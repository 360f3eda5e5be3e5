#include "store/products/ProductRequests.h"

#include "account/CustomerManager.h"
#include "app/AnalyticsManager.h"

void RWProduct::SetAttributes(const Json& attributes) {
  if (const std::string category = ValueOr(attributes, "category_store_v2", ""); !category.empty())
    categoryV2 = category;
  generatorCurrencyId = ValueOr(attributes, "generatorCurrencyId", "");
  order = ValueOr(attributes, "order", int64_t{0});
}

void PurchaseIntentRequest::Succeeded() {
  AnalyticsManager::VirtualProductPurchased(product.title, product.storeId, product.currencyDescription,
                                            product.currentPrice);
  CustomerManager::Instance()->UpdateCustomerCurrency();
}
