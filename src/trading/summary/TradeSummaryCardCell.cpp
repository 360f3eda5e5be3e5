#include "trading/summary/TradeSummaryCardCell.h"

#include "app/Localised.h"
#include "cards/ownership/CardSummaryManager.h"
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

void TradeSummaryCardCell::Show(const CardModel& card, int theirCopies) {
  SetData(card);
  LoadCardModel();
  if (!card) return;
  const auto owned = CardSummaryManager::Instance();
  youOwnLabel->SetText(Localised::Of("You Own: [NUMBER]", owned ? owned->CardsOwnedForCardModel(*card) : 0));
  theyOwnLabel->object().SetActive(theirCopies >= 0);
  theyOwnLabel->SetText(Localised::Of("They Own: [NUMBER]", std::max(theirCopies, 0)));
}
