#include "cards/lists/DeckSelectedCardCell.h"

#include "cards/views/CardManagerView.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<DeckSelectedCardCell> registered;
}

void DeckSelectedCardCell::Show(const CardModel& card) {
  if (!card) ZoomCardOut();
  const bool drawn = card == cardManager->cardModel;
  SetData(card);
  if (!drawn) LoadCardModel();
}
