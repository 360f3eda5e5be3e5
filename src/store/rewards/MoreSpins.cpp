#include "store/rewards/MoreSpins.h"

#include "account/Currency.h"
#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "store/adverts/AdvertRequests.h"
#include "store/adverts/IAdHandler.h"
#include "store/products/IAPManager.h"
#include "store/rewards/SpinnerController.h"
#include "store/shop/LoadBuyProductView.h"
#include "store/shop/ShopBuyPopupView.h"

namespace {
Registered<MoreSpins> registered;
}

void MoreSpins::Bind(Binder& bind) {
  bind("adButton", adButton)("adSpinner", adSpinner)("usedLabel", usedLabel);
  bind("goldOffer", goldOffer)("goldButton", goldButtons);
}

void MoreSpins::Start() {
  IAdHandler& adverts = IAdHandler::Current();
  adverts.AdReady.Add(this, [this] { adButton->object().GetInChildren<Localised>()->Show("Spin again"); });
  adverts.AdCurrencyUpdated.Add(this, [this] {
    AppStaticData::Get().wheelVisit.adWatched = true;
    object().GetInParent<SpinnerController>()->Begin();
  });
  adverts.AdCurrencyUpdateTimedOut.Add(this, &MoreSpins::Show);
}

void MoreSpins::Show() {
  object().SetActive(true);
  OfferAdvert();
  auto& shop = Customer::Instance()->Get<IAPManager>();
  shop.products.empty() ? shop.RefreshStoreData().Then(this, [this](bool) { OfferGold(); }) : OfferGold();
}

void MoreSpins::OfferAdvert() {
  adButton->object().SetActive(false);
  usedLabel->SetActive(AppStaticData::Get().wheelVisit.adWatched);
  if (usedLabel->ActiveSelf()) return;
  Send<ChannelStatusRequest>(static_cast<int>(AdPlacement::SPIN)).Then(this, [this](const auto& status) {
    const bool isLeft = status->answer.HasMore();
    usedLabel->SetActive(!isLeft);
    adButton->object().SetActive(isLeft);
    if (isLeft)
      IAdHandler::Current().SetAdButton(*adButton, *adSpinner, AdPlacement::SPIN, "MoreSpinsScreen");
  });
}

void MoreSpins::OfferGold() {
  const auto& shop = Customer::Instance()->Get<IAPManager>();
  bool any = false;
  for (size_t i = 0; i < goldButtons.size(); ++i) {
    const char* setting = i == 0 ? "goldenSpinner1x" : "goldenSpinner3x";
    const RWProduct* product =
        shop.GetProductForCode(RemoteConfigVariablesManager::GetStringVariable(setting));
    Button& button = *goldButtons[i];
    button.object().SetActive(product != nullptr);
    if (!product) continue;
    any = true;
    const int* spins = product->contents.currency.Find(Currency::goldSpins);
    button.object().Find("amountLabel")->Get<Text>()->SetText(std::to_string(spins ? *spins : 1));
    button.object().Find("priceLabel")->Get<Text>()->SetText(PriceTexts::Of(*product));
    button.object().Find("priceIcon")->SetActive(!product->ForMoney());
    button.clicked.Clear();
    button.clicked.Add(this, [self = Ref(this), product = *product] {
      LoadBuyProductView::ShowViewWithProduct(product, "wheel").purchaseCallback = [self](const RWPurchase&) {
        if (!self) return;
        AppStaticData::Get().wheelVisit.wantsGold = true;
        self->object().GetInParent<SpinnerController>()->Begin();
      };
    });
  }
  goldOffer->SetActive(any);
}
