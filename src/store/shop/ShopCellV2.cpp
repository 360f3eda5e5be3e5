#include "store/shop/ShopCellV2.h"

#include "app/Localised.h"
#include "app/Numbers.h"
#include "app/RemoteConfigVariablesManager.h"
#include "app/TimerFormatting.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"
#include "store/products/IAPManager.h"
#include "store/shop/LoadBuyProductView.h"
#include "store/shop/ProductImage.h"
#include "store/shop/ProductTexts.h"
#include "ui/effects/AlbumsData.h"
#include "ui/widgets/Countdown.h"

namespace {

Registered<ShopCellV2> registered;

constexpr struct {
  const char *style, *word, *ribbon, *wide;
} banners[] = {{"NEW", "NEW", "Shop/new", "Shop/mediumNew"},
               {"POPULAR", "Popular", "Shop/mostPopular", "Shop/mediumMostPopular"},
               {"BEST_OFFER", "Best Offer", "Shop/bestOffer", "Shop/mediumBestOffer"},
               {"GUARANTEED", "Guaranteed", "Shop/guaranteed", "Shop/mediumGuaranteed"},
               {"VALUE", "Best Value", "Shop/value", "Shop/mediumValue"},
               {"HOT", "Hot", "Shop/hot", "Shop/mediumHot"}};

}  // namespace

void ShopCellV2::Bind(Binder& bind) {
  bind("cellButton", cellButton)("buyButton", buyButton)("productImage", productImage);
  bind("titleLabel", titleLabel)("costLabel", costLabel)("timerContainer", timerContainer);
  bind("timerLabel", timerLabel);
  bind.Optional("cellButton", panel).Optional("golden", golden).Optional("glow", glow);
  bind.Optional("currencyIcon", currencyIcon).Optional("bannerImage", bannerImage);
  bind.Optional("timerRibbon", timerRibbon).Optional("themeImage", themeImage);
  bind.Optional("bannerLabel", bannerLabel).Optional("descriptionLabel", descriptionLabel);
  bind.Optional("oldPrice", oldPrice).Optional("strikethroughLabel", strikethroughLabel);
  bind.Optional("offerContainer", offerContainer).Optional("offerLabel", offerLabel);
}

void ShopCellV2::Awake() {
  cellButton->clicked.Add(this, [this] { pressed(shopProduct); });
  buyButton->clicked.Add(this, &ShopCellV2::Buy);
  timerLabel->over.Add(this, [this] {
    SetInteractable(false);
    timerContainer->SetActive(false);
  });
}

void ShopCellV2::SetInteractable(bool can) {
  cellButton->SetInteractable(can);
  buyButton->SetInteractable(can);
}

void ShopCellV2::Buy() {
  const auto isSet = &RemoteConfigVariablesManager::GetBoolVariable;
  const bool atOnce = buysAtOnce && (isSet("buyProductImmediately") ||
                                     (shopProduct.ForMoney() && isSet("buyIAPImmediately")));
  atOnce ? LoadBuyProductView::BeginPurchase(shopProduct) : pressed(shopProduct);
}

void ShopCellV2::SetData(const RWProduct& product) {
  shopProduct = product;
  SetInteractable(true);
  buyButton->object().SetActive(true);
  const bool isTheme = themeImage && product.IsTheme();
  productImage->object().SetActive(!isTheme);
  if (themeImage) themeImage->object().SetActive(isTheme);
  (isTheme ? themeImage : productImage)->Show(product);
  const bool counts = !product.amount.empty();
  titleLabel->SetText(counts ? Numbers::Grouped(std::atoll(product.amount.c_str())) : product.title);
  costLabel->SetText(PriceTexts::Of(product));
  if (currencyIcon) {
    currencyIcon->object().SetActive(!product.ForMoney());
    currencyIcon->SetSprite("Currency/" + product.CurrencyId());
  }
  if (glow) {
    using enum AlbumsData::Shade;
    panel->SetFill(Fill::Vertical(AlbumsData::ColourOf(product.album, Deep),
                                  AlbumsData::ColourOf(product.album, Night)));
    glow->color = AlbumsData::ColourOf(product.album, Light);
  }
  if (descriptionLabel) descriptionLabel->SetText(ProductTexts::ContentsOf(product));
  const int discount = PriceTexts::DiscountOf(product);
  if (oldPrice) oldPrice->SetActive(discount > 0);
  if (strikethroughLabel) strikethroughLabel->SetText(PriceTexts::FullOf(product));
  if (offerContainer) offerContainer->SetActive(discount > 0);
  if (offerLabel) offerLabel->SetText(Numbers::Percent(-discount));
  SetupBannerUI();
}

void ShopCellV2::SetText(const std::string& shopItemString) {
  shopProduct = {};
  SetInteractable(false);
  for (Object* part : {&productImage->object(), &buyButton->object(), &*timerContainer})
    part->SetActive(false);
  if (themeImage) themeImage->object().SetActive(false);
  if (bannerImage) bannerImage->object().SetActive(false);
  titleLabel->SetText(shopItemString);
}

void ShopCellV2::SetupBannerUI() {
  const int64_t left = shopProduct.offerEnd - world().clock.UtcSeconds();
  const bool timed = shopProduct.offerEnd > 0 && TimerFormatting::IsSecondsLessThanOneWeek(left);
  timerContainer->SetActive(timed);
  timed ? timerLabel->To(shopProduct.offerEnd) : timerLabel->Stop();
  if (timerRibbon) timerRibbon->SetSprite(hasRoom ? "Shop/mediumOfferEnds" : "Shop/offerEnds");
  if (!bannerImage) return;
  bannerImage->object().SetActive(false);
  if (!timed && !shopProduct.banner.style.empty())
    ShowBanner(shopProduct.banner.style, ToUpper(shopProduct.banner.text));
}

void ShopCellV2::ShowBanner(const std::string& style, const std::string& text) {
  const auto banner = std::ranges::find(banners, style, [](const auto& known) { return known.style; });
  if (banner == std::end(banners)) return;
  bannerImage->object().SetActive(true);
  bannerImage->SetSprite(hasRoom ? banner->wide : banner->ribbon);
  bannerImage->object().rect.SetSizeDelta({hasRoom ? 384.0f : 250.0f, 60});
  bannerLabel->SetText(text.empty() ? ToUpper(Localised::Of(banner->word)) : text);
}

void ShopCellV2::Light(const std::string& ribbon) {
  const bool lit = !ribbon.empty();
  lit ? ShowBanner("GUARANTEED", ToUpper(ribbon)) : SetupBannerUI();
  golden->SetActive(lit);
  costLabel->color = Theme::Get().ColorOf(lit ? ThemeColour("onAccent") : "ink");
}
