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
#include "store/adverts/IAdHandler.h"
#include "store/products/IAPManager.h"
#include "store/rewards/SpinnerController.h"
#include "store/shop/LoadBuyProductView.h"
#include "store/shop/ProductImage.h"
#include "store/shop/ShopBuyPopupView.h"

namespace {
Registered<MoreSpins> registered;
}

void MoreSpins::Bind(Binder& bind) {
  bind("adButton", adButton)("adSpinner", adSpinner)("usedLabel", usedLabel);
  bind("goldOffer", goldOffer)("goldButton", goldButtons)("goldButtonRow", goldButtonRow);
  bind("goldUsedLabel", goldUsedLabel)("adPicture", adPicture)("goldPicture", goldPicture);
}

void MoreSpins::Awake() {
  IAdHandler& adverts = IAdHandler::Current();
  auto* wheel = object().GetInParent<SpinnerController>();
  adverts.AdReady.Add(this, [this] { adButton->object().GetInChildren<Localised>()->Show("Spin again"); });
  adverts.AdCurrencyUpdated.Add(this, [wheel] {
    AppStaticData::Get().wheelVisit.adWatched = true;
    wheel->Begin();
  });
  adverts.AdCurrencyUpdateTimedOut.Add(this, [wheel] { wheel->Begin(); });  // it may have come since
}

void MoreSpins::Show(const std::vector<RewardChannel>& newChannels) {
  channels = newChannels;
  object().SetActive(true);
  OfferAdvert();
  auto& shop = Customer::Instance()->Get<IAPManager>();
  shop.products.empty() ? shop.RefreshStoreData().Then(this, [this](bool) { OfferGold(); }) : OfferGold();
}

// An offer that was taken up is grey.
void MoreSpins::ShowPicture(Image& view, int channel, bool used) const {
  const auto found = std::ranges::find(channels, channel, &RewardChannel::id);
  if (found == channels.end()) return;
  const std::string* grey = used ? found->assets.Find("ctaGrayV2") : nullptr;
  if (const std::string* picture = grey ? grey : found->assets.Find("ctaV2"))
    StoreImage::Show(view, *picture);
  view.SetMaterial("_GreyScale", used && !grey ? 1.0f : 0.0f);
}

void MoreSpins::OfferAdvert() {
  const bool used = AppStaticData::Get().wheelVisit.adWatched;
  usedLabel->SetActive(used);
  adButton->object().SetActive(!used);
  ShowPicture(*adPicture, RewardChannel::regularSpin, used);
  if (!used) IAdHandler::Current().SetAdButton(*adButton, *adSpinner, AdPlacement::SPIN, "MoreSpinsScreen");
}

void MoreSpins::OfferGold() {
  const bool used = AppStaticData::Get().wheelVisit.boughtSpins;
  goldUsedLabel->SetActive(used);
  goldButtonRow->SetActive(!used);
  ShowPicture(*goldPicture, RewardChannel::goldenSpin, used);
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
        AppStaticData::Get().wheelVisit.wantsGold = AppStaticData::Get().wheelVisit.boughtSpins = true;
        self->object().GetInParent<SpinnerController>()->Begin();
      };
    });
  }
  goldOffer->SetActive(any);
}
