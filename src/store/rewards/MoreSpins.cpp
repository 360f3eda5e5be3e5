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
#include "store/shop/ProductImage.h"
#include "store/shop/ShopBuyPopupView.h"
#include "ui/navigation/HomeScreenSceneLoader.h"

namespace {
Registered<MoreSpins> registered;
}

void MoreSpins::Bind(Binder& bind) {
  bind("adButton", adButton)("adSpinner", adSpinner)("usedLabel", usedLabel);
  bind("goldOffer", goldOffer)("goldButton", goldButtons)("goldButtonRow", goldButtonRow);
  bind("goldUsedLabel", goldUsedLabel)("adPicture", adPicture)("goldPicture", goldPicture);
}

void MoreSpins::Start() {
  IAdHandler& adverts = IAdHandler::Current();
  adverts.AdReady.Add(this, [this] { adButton->object().GetInChildren<Localised>()->Show("Spin again"); });
  adverts.AdCurrencyUpdated.Add(this, [this] {
    AppStaticData::Get().wheelVisit.adWatched = true;
    object().GetInParent<SpinnerController>()->Begin();
  });
  adverts.AdCurrencyUpdateTimedOut.Add(this, &MoreSpins::OfferAdvert);
}

void MoreSpins::Show(const std::vector<RewardChannel>& newChannels) {
  channels = newChannels;
  object().SetActive(true);
  OfferAdvert();
  auto& shop = Customer::Instance()->Get<IAPManager>();
  shop.products.empty() ? shop.RefreshStoreData().Then(this, [this](bool) { OfferGold(); }) : OfferGold();
}

// An offer that was taken up is grey.
void MoreSpins::ShowPicture(Image& view, int channel, bool used, const char* otherwise) const {
  const auto found = std::ranges::find(channels, channel, &RewardChannel::id);
  const std::string* key =
      found == channels.end() ? nullptr : found->assets.Find(used ? "ctaGrayV2" : "ctaV2");
  StoreImage::Show(view, key ? *key : otherwise);
}

void MoreSpins::ShowAdvert(bool used) {
  usedLabel->SetActive(used);
  ShowPicture(*adPicture, RewardChannel::regularSpin, used,
              used ? "Sprites/Video Ads/earnSpinContainerGrayedOut" : "Sprites/Currency/2001");
}

void MoreSpins::OfferAdvert() {
  adButton->object().SetActive(false);
  ShowAdvert(AppStaticData::Get().wheelVisit.adWatched);
  if (usedLabel->ActiveSelf()) return;
  Send<ChannelStatusRequest>(static_cast<int>(AdPlacement::SPIN)).Then(this, [this](const auto& status) {
    const bool isLeft = status->answer.HasMore();
    if (status->succeeded && !isLeft && AppStaticData::Get().wheelVisit.boughtSpins)
      return HomeScreenSceneLoader::LoadHomeScreen();
    ShowAdvert(!isLeft);
    adButton->object().SetActive(isLeft);
    if (isLeft)
      IAdHandler::Current().SetAdButton(*adButton, *adSpinner, AdPlacement::SPIN, "MoreSpinsScreen");
  });
}

void MoreSpins::OfferGold() {
  const bool used = AppStaticData::Get().wheelVisit.boughtSpins;
  goldUsedLabel->SetActive(used);
  goldButtonRow->SetActive(!used);
  ShowPicture(*goldPicture, RewardChannel::goldenSpin, used,
              used ? "Sprites/Video Ads/goldSpinContainerGrayedOut" : "Sprites/Currency/2002");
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
