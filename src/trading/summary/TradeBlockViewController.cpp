#include "trading/summary/TradeBlockViewController.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "trading/summary/TradeBalanceMeter.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<TradeBlockViewController> registered;
}

void TradeBlockViewController::Bind(Binder& bind) {
  bind("balanceMeter", balanceMeter)("descriptionLabel", descriptionLabel);
  bind.Action("SendPressed", [this](Object&) {
    sends(true);
    Close();
  });
}

Answer<bool> TradeBlockViewController::AskToSend(const TradeIndex& verdict) {
  auto& view = CanvasOverlay::Instance()->Open<TradeBlockViewController>("Trades/TradeBlockView");
  view.descriptionLabel->SetText(verdict.message.empty() ? verdict.text : verdict.message);
  view.balanceMeter->SwingTo(verdict);
  return view.sends;
}
