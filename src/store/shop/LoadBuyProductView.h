#pragma once
#include <functional>
#include <string>

#include "engine/core/Answer.h"
#include "store/products/RWProduct.h"

class ShopBuyPopupView;

// How every screen offers a product.
struct LoadBuyProductView {
  // The location is where the player came from, for the analytics.
  static ShopBuyPopupView& ShowViewWithProduct(const RWProduct& product, const std::string& location);
  // Looks it up first. What isn't sold any more says so, and answers with false.
  static Answer<bool> ShowViewWithProductCode(const std::string& code, const std::string& location);
  // Without any view, where the operator wants it so. By a code it answers with false for an unknown one.
  static void BeginPurchase(const RWProduct& product);
  static Answer<bool> PurchaseProduct(const std::string& code);
  // Otherwise the player is led to where there is more of it.
  static bool CheckUserHasEnoughCurrencyForProduct(const RWProduct& product);
};
