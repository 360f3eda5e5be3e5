#include "store/shop/NotEnoughCurrencyView.h"

#include "account/Currency.h"
#include "account/Customer.h"
#include "app/Localised.h"
#include "app/Numbers.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "store/products/IAPManager.h"
#include "store/shop/LoadBuyProductView.h"
#include "store/shop/ShopCellV2.h"
#include "store/shop/ShopManager.h"

namespace {
Registered<NotEnoughCurrencyView> registered;
}

void NotEnoughCurrencyView::Bind(Binder& bind) {
  bind("currencyIcon", currencyIcon)("titleLabel", titleLabel)("missingLabel", missingLabel);
  bind("missingRow", missingRow)("messageLabel", messageLabel);
  bind("bottomRowsPanel", bottomRowsPanel)("goToShopButton", goToShopButton)("cell", shopCellsListV2);
  bind.Action("GoToShopButtonPressed", &NotEnoughCurrencyView::GoToShopButtonPressed);
}

void NotEnoughCurrencyView::Awake() {
  for (const auto& cell : shopCellsListV2)
    cell->pressed.Add(this, [](const RWProduct& product) {
      LoadBuyProductView::ShowViewWithProduct(product, "not_enough_currency_popup");
    });
  world().scenes.activeChanged.Add(this,
                                   [this](const std::string&, const std::string&) { object().Destroy(); });
}

void NotEnoughCurrencyView::SetupViewForNotEnoughTokensForTrade(const std::string& message) {
  SetupCellsForCurrency(Currency::gems, std::numeric_limits<int>::max());  // it closes by hand alone
  titleLabel->Show("Low on gems?");
  missingRow->SetActive(false);
  messageLabel->object().SetActive(true);
  messageLabel->SetText(message);
}

void NotEnoughCurrencyView::SetupCellsForCurrency(const std::string& currencyId, int64_t price) {
  currency = currencyId;
  needed = price;
  Customer* player = Customer::Instance();
  player->currencyUpdated.Add(this, &NotEnoughCurrencyView::ShowMissing);
  titleLabel->Show(currency == Currency::coins ? "Not enough coins" : "Not enough gems");
  currencyIcon->SetSprite("Currency/" + currency);
  goToShopButton->SetActive(world().scenes.Active() != "ShopScene");
  const auto products = player->Get<IAPManager>().ProductsGiving(currency);
  bottomRowsPanel->SetActive(products.size() > 3);
  for (size_t i = 0; i < shopCellsListV2.size(); ++i) {
    shopCellsListV2[i]->object().SetActive(i < products.size());
    if (i < products.size()) shopCellsListV2[i]->SetData(products[i]);
  }
  ShowMissing();
}

void NotEnoughCurrencyView::ShowMissing() {
  const Customer* player = Customer::Instance();
  const int64_t missing = needed - (currency == Currency::coins ? player->coinCount : player->gemCount);
  missingLabel->SetText(Numbers::Grouped(std::max<int64_t>(missing, 0)));
  if (missing <= 0) return Close();
  bool lit = false;
  for (const auto& cell : shopCellsListV2) {
    const bool isSmallest = !lit && std::atoll(cell->shopProduct.amount.c_str()) >= missing;
    cell->Light(isSmallest ? Localised::Of("Enough") : "");
    lit |= isSmallest;
  }
}

void NotEnoughCurrencyView::GoToShopButtonPressed() {
  ShopManager::Open(currency == Currency::coins ? "COINS" : "GEMS");
}
