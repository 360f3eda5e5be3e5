#include "crafting/CraftingShopPopup.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "crafting/formulas/Generators.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "store/products/IAPManager.h"
#include "store/products/ProductRequests.h"
#include "store/shop/LoadBuyProductView.h"
#include "store/shop/ShopBuyPopupView.h"
#include "store/shop/ShopCellV2.h"
#include "ui/lists/LoadedList.h"

namespace {
Registered<CraftingShopPopup> registered;
Registered<CraftingShopCell> cell;
}  // namespace

void CraftingShopPopup::Bind(Binder& bind) { bind("list", list); }

void CraftingShopPopup::Opened() {
  auto& shop = Customer::Instance()->Get<IAPManager>();
  shop.changed.Add(this, &CraftingShopPopup::SortShopData);
  list->SetSource(*this);
  SortShopData();  // as they were last heard of
  list->Load<ShopRequestManager>([&shop](const auto& newest) { shop.Take(newest); });
}

void CraftingShopPopup::SortShopData() {
  productsList = Customer::Instance()->Get<IAPManager>().ProductsOfCategory("Crafting");
  list->ShowRows();
}

CellView* CraftingShopPopup::GetCellView(ListView& list, int dataIndex, int) {
  auto& view = list.TakeCell<CraftingShopCell>("Crafting/CraftingShopCell");
  view.SetData(*this, productsList[static_cast<size_t>(dataIndex)]);
  return &view;
}

void CraftingShopPopup::UseGeneratorButtonPressed(int generator) {
  chosen(generator);
  Close();
}

void CraftingShopPopup::ShowBuyPopup(const RWProduct& product) {
  if (RemoteConfigVariablesManager::GetBoolVariable("buyProductImmediately")) {
    StartRoutine(Buy(product));
    return;
  }
  LoadBuyProductView::ShowViewWithProduct(product, "crafting_popup").purchaseCallback =
      [self = Ref(this)](const RWPurchase& purchase) {
        if (self) self->Bought(purchase);
      };
}

Routine CraftingShopPopup::Buy(RWProduct product) {
  if (!LoadBuyProductView::CheckUserHasEnoughCurrencyForProduct(product)) co_return;
  const auto purchase = co_await Customer::Instance()->Get<IAPManager>().PurchaseProduct(product);
  if (purchase) Bought(*purchase);
}

void CraftingShopPopup::Bought(const RWPurchase& purchase) {
  const auto& given = purchase.products.currency;
  if (!given.empty()) UseGeneratorButtonPressed(std::atoi(given.front().id.c_str()));
}

void CraftingShopCell::Bind(Binder& bind) {
  bind("product", product)("generatorIcon", generatorIcon)("speedLabel", speedLabel);
  bind("generatorCountLabel", generatorCountLabel)("useGeneratorButton", useGeneratorButton);
  bind.Action("UseGeneratorButtonPressed",
              [this](Object&) { popup->UseGeneratorButtonPressed(Generator()); });
}

void CraftingShopCell::Awake() {
  product->buysAtOnce = false;  // what is bought here is used at once
  product->pressed.Add(this, [this](const RWProduct& wanted) { popup->ShowBuyPopup(wanted); });
}

int CraftingShopCell::Generator() const {
  return std::atoi(product->shopProduct.generatorCurrencyId.c_str());
}

void CraftingShopCell::SetData(CraftingShopPopup& shop, const RWProduct& newProduct) {
  popup = shop;
  product->SetData(newProduct);
  const auto* generator = Generators::Find(Generator());
  const Customer* player = Customer::Instance();
  const int64_t count = generator && player ? player->*generator->count : 0;
  if (generator) generatorIcon->SetSprite(generator->icon);
  speedLabel->SetText(generator ? Localised::Of(generator->speed) : "");
  useGeneratorButton->SetActive(count > 0);
  generatorCountLabel->SetText(Localised::Of("[NUMBER] USE", count));
}
