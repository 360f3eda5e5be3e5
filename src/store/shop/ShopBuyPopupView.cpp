#include "store/shop/ShopBuyPopupView.h"

#include "account/Currency.h"
#include "account/Customer.h"
#include "account/PrefsHelper.h"
#include "app/AnalyticsManager.h"
#include "app/Localised.h"
#include "app/Numbers.h"
#include "app/TimerFormatting.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/core/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "store/packs/OpenPackData.h"
#include "store/products/IAPManager.h"
#include "store/products/ProductRequests.h"
#include "store/shop/LoadBuyProductView.h"
#include "store/shop/NotEnoughCurrencyView.h"
#include "store/shop/PackFan.h"
#include "store/shop/ProductImage.h"
#include "store/shop/ProductTexts.h"
#include "ui/effects/AlbumsData.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/overlay/LoadingView.h"
#include "ui/popups/BasicPopupController.h"
#include "ui/widgets/Countdown.h"

namespace {
Registered<ShopBuyPopupView> registered;
}

void ShopBuyPopupView::Bind(Binder& bind) {
  bind("packFan", packFan)("theme", theme)("bundle", bundle)("single", single)("glow", glow);
  bind("timerContainer", timerContainer);
  bind("timerLabel", timerLabel)("titleLabel", titleLabel)("well", wells)("packInfoButton", packInfoButton);
  bind("buyButton", buyButton)("currencyIcon", currencyIcon)("costLabel", costLabel)("oldPrice", oldPrice);
  bind("strikethroughLabel", strikethroughLabel)("offerContainer", offerContainer)("offerLabel", offerLabel);
  bind("balance", balance)("balanceIcon", balanceIcon)("balanceLabel", balanceLabel);
  bind.Action("BuyButtonPressed", [this](Object&) { StartRoutine(BeginPurchase()); });
  bind.Action("PackInfoButtonPressed", &ShopBuyPopupView::PackInfoButtonPressed);
  bind.Action("CloseButtonPressed", &ShopBuyPopupView::CloseButtonPressed);
}

void ShopBuyPopupView::Awake() {
  timerLabel->over.Add(this, [this] {
    ShowBalance();
    // Nobody buys gems for what is over.
    if (auto* missing = world().Find<NotEnoughCurrencyView>()) missing->Close();
  });
  // The next screen has nothing to do with it.
  world().scenes.activeChanged.Add(this,
                                   [this](const std::string&, const std::string&) { object().Destroy(); });
}

void ShopBuyPopupView::Opened() {
  Customer* player = Customer::Instance();
  if (!player) return;
  player->currencyUpdated.Add(this, &ShopBuyPopupView::ShowBalance);
  player->Get<IAPManager>().changed.Add(this, &ShopBuyPopupView::CatalogueChanged);
  player->Get<IAPManager>().bought.Add(this, [this](const RWPurchase& purchase) {
    if (!buying && purchase.productId == product.storeId) Close();  // its answer was given up, and comes late
  });
  ShowPicture();
  SetData();
}

void ShopBuyPopupView::ShowPicture() {
  const bool isPack = product.contents.packs == 1;
  packFan->object().SetActive(isPack);
  const auto& picture = product.IsTheme() ? theme : product.assets.size() > 1 ? bundle : single;
  for (const auto& one : {theme, bundle, single}) one->object().SetActive(!isPack && one == picture);
  isPack ? packFan->Show(product) : picture->Show(product);
  glow->color = AlbumsData::ColourOf(product.album, AlbumsData::Shade::Light).WithAlpha(0.5f);
}

void ShopBuyPopupView::SetData() {
  titleLabel->SetText(product.title);
  const auto items = ProductTexts::ItemsOf(product);
  for (size_t i = 0; i < wells.size(); ++i) {
    wells[i]->SetActive(i < items.size());
    if (i >= items.size()) continue;
    wells[i]->Child("number")->Get<Text>()->SetText(items[i].number);
    wells[i]->Child("label")->Get<Text>()->SetText(items[i].label);
  }
  packInfoButton->SetActive(product.info);
  currencyIcon->object().SetActive(!product.ForMoney());
  currencyIcon->SetSprite("Currency/" + product.CurrencyId());
  costLabel->SetText(PriceTexts::Of(product));
  const int discount = PriceTexts::DiscountOf(product);
  oldPrice->SetActive(discount > 0);
  strikethroughLabel->SetText(PriceTexts::FullOf(product));
  offerContainer->SetActive(discount > 0);
  offerLabel->SetText(Numbers::Percent(-discount));
  ShowBalance();
  const int64_t left = product.offerEnd - world().clock.UtcSeconds();
  const bool timed = product.offerEnd > 0 && TimerFormatting::IsSecondsLessThanOneWeek(left);
  timerContainer->SetActive(timed);
  if (timed) timerLabel->To(product.offerEnd);
}

// Of what it costs, or else of what it brings. What isn't sold any more says why.
void ShopBuyPopupView::ShowBalance() {
  Customer* player = Customer::Instance();
  if (buying || !player) return;  // paid already, it would announce a second purchase
  const bool isOver = product.HasEnded(), isSold = player->Get<IAPManager>().GetProductForCode(product.code);
  buyButton->SetInteractable(isSold && !isOver);
  if (isOver || !isSold) {
    timerContainer->SetActive(false);
    balance->SetActive(true);
    balanceIcon->object().SetActive(false);
    return balanceLabel->SetText(
        Localised::Of(isOver || !product.oneOff ? "This offer is over." : "You have this already."));
  }
  std::string id = product.CurrencyId();
  int64_t change = -product.currentPrice;
  if (product.ForMoney() && !product.contents.currency.empty()) {
    id = product.contents.currency.begin()->first;
    change = product.contents.currency.begin()->second;
  }
  const Currency* currency = Currency::Find(id);
  balance->SetActive(currency && currency->balance);
  if (!balance->ActiveSelf()) return;
  const int64_t now = player->*currency->balance;
  balanceIcon->object().SetActive(true);
  balanceIcon->SetSprite(currency->Icon());
  balanceLabel->SetText(now + change < 0 ? Localised::Of("You have {0}", Numbers::Grouped(now))
                                         : Localised::Of("You have {0}, then {1}", Numbers::Grouped(now),
                                                         Numbers::Grouped(now + change)));
}

void ShopBuyPopupView::CatalogueChanged() {
  if (buying) return;
  const RWProduct* fresh = Customer::Instance()->Get<IAPManager>().GetProductForCode(product.code);
  if (!fresh) return ShowBalance();
  const int64_t ownEnd = product.offerEnd;
  product = *fresh;
  if (isLevelUpPack) product.offerEnd = ownEnd;
  SetData();
}

Routine ShopBuyPopupView::BeginPurchase() {
  if (!LoadBuyProductView::CheckUserHasEnoughCurrencyForProduct(product)) co_return;
  buyButton->SetInteractable(false);
  buying = true;
  Punch(packFan, Property::Scale, 0.05f, 0.5);
  const RWProduct bought = product;  // a one-off is no longer in the shop then
  const auto purchase = co_await Customer::Instance()->Get<IAPManager>().PurchaseProduct(bought);
  if (!purchase) {
    buying = false;
    co_return CatalogueChanged();
  }
  if (isLevelUpPack) {
    AnalyticsManager::SendGenericAnalyticsEvent("level_up_offer_purchased", {{"bundle", bought.code}});
    PrefsHelper::SetLevelUpOfferEndTime(0);
  }
  if (purchaseCallback) {
    purchaseCallback(*purchase);
  } else {
    if (packFan->object().ActiveSelf()) OpenPackData::Get().place = packFan->PackPlace();
    IAPManager::HandlePurchase(*purchase, bought);
    // The pack comes out of this view.
    co_await Until([] { return !CanvasOverlay::Instance()->LoadingViewActive(); });
  }
  Close();
}

void ShopBuyPopupView::CloseButtonPressed() {
  if (!isLevelUpPack || !buyButton->Interactable()) return Close();
  BasicPopupController::Ask(product.title, Localised::Of("It waits at home until its time is up."),
                            PriceTexts::Of(product), "I'd rather not")
      .Then(this, [this](bool buys) { buys ? void(StartRoutine(BeginPurchase())) : Close(); });
}

void ShopBuyPopupView::PackInfoButtonPressed() {
  Send<PackInformationRequest>(product.storeId).Then(this, [loading = LoadingView()](const auto& request) {
    if (request->succeeded) BasicPopupController::Tell(request->answer.projection, request->answer.dropRate);
  });
}
