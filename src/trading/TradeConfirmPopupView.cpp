#include "trading/TradeConfirmPopupView.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<TradeConfirmPopupView> registered;
}

void TradeConfirmPopupView::Bind(Binder& bind) {
  bind("headerLabel", headerLabel)("costLabel", costLabel)("balanceLabel", balanceLabel);
  bind("acceptLabel", acceptLabel)("proLabel", proLabel)("token", token);
  bind.Action("AcceptPressed", &TradeConfirmPopupView::AcceptPressed);
}

Answer<bool> TradeConfirmPopupView::Ask(bool creating) {
  auto& popup = CanvasOverlay::Instance()->Open<TradeConfirmPopupView>("Trades/TradeConfirmPopupView");
  popup.headerLabel->SetText(Localised::Of(creating ? "Send the offer?" : "Accept the trade?"));
  popup.acceptLabel->SetText(Localised::Of(creating ? "Send offer" : "Accept"));
  return popup.accepted;
}

void TradeConfirmPopupView::Opened() {
  const Customer* player = Customer::Instance();
  if (!player) return;
  costLabel->SetText(player->proTrader ? Localised::Of("0 TOKENS")
                                       : Localised::Of("[NUMBER] TOKEN", tradeCost));
  balanceLabel->object().SetActive(!player->proTrader);
  balanceLabel->SetText(Localised::Of("You have {0}", player->tradeTokens));
  proLabel->SetActive(player->proTrader);
}

// The token flies off with the offer.
void TradeConfirmPopupView::AcceptPressed() {
  accepted(true);
  TweenTo(token, Property::AnchoredY, 900, 0.3).Ease(Easing::InBack);
  After(0.2, [this] { Close(); });
}
