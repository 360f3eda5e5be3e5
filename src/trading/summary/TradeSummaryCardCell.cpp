#include "trading/summary/TradeSummaryCardCell.h"

#include "app/Localised.h"
#include "cards/ownership/CardSummaryManager.h"
#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {
Registered<TradeSummaryCardCell> registered;
}

void TradeSummaryCardCell::Bind(Binder& bind) {
  CardManagerRowCellView::Bind(bind);
  bind("youOwnLabel", youOwnLabel)("theyOwnLabel", theyOwnLabel);
}

void TradeSummaryCardCell::Awake() {
  if (const auto owned = CardSummaryManager::Instance())
    owned->changed.Add(this, &TradeSummaryCardCell::ShowOwned);
}

void TradeSummaryCardCell::Show(const CardModel& card, int theirCopies) {
  SetData(card);
  LoadCardModel();
  if (!card) return;
  ShowOwned();
  theyOwnLabel->object().SetActive(theirCopies >= 0);
  theyOwnLabel->SetText(Localised::Of("They Own: [NUMBER]", std::max(theirCopies, 0)));
}

void TradeSummaryCardCell::ShowOwned() {
  const auto owned = CardSummaryManager::Instance();
  const CardModel& card = cardManager->cardModel;
  cardManager->UpdateNeedTag();
  youOwnLabel->SetText(
      Localised::Of("You Own: [NUMBER]", owned && card ? owned->CardsOwnedForCardModel(*card) : 0));
}
