#include "store/shop/CurrencyTooltip.h"

#include "account/Currency.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<CurrencyTooltip> registered;
}

void CurrencyTooltip::Bind(Binder& bind) {
  bind("icon", icon)("titleLabel", titleLabel)("textLabel", textLabel)("tail", tail);
  bind("adRewardsButton", adRewardsButton);
  bind.Action("AdRewardsPressed", &CurrencyTooltip::AdRewardsPressed);
}

void CurrencyTooltip::Open(const std::string& currency) {
  auto& tooltip = CanvasOverlay::Instance()->Open<CurrencyTooltip>("Shop/CurrencyTooltip");
  const bool coins = currency == Currency::coins;
  tooltip.icon->SetSprite("Currency/" + currency);
  tooltip.titleLabel->Show(coins ? "Coins" : "Gems");
  tooltip.textLabel->Show(coins ? "Coins get you new packs in the shop."
                                : "Gems get you coins and themes in the shop.");
  tooltip.adRewardsButton->SetActive(!coins);  // adverts pay gems
  if (coins) tooltip.tail->rect.SetAnchoredPosition({-306, -2});
}

void CurrencyTooltip::AdRewardsPressed() {
  CanvasOverlay::Instance()->Open<Popup>("Shop/VideoAdRewardsPopup");
  Close();
}
