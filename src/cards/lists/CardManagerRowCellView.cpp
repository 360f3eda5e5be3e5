#include "cards/lists/CardManagerRowCellView.h"

#include "cards/lists/CardCollectionViewController.h"
#include "cards/lists/CardOwnershipView.h"
#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<CardManagerRowCellView> registered;
}

void CardManagerRowCellView::Bind(Binder& bind) {
  bind("container", container)("cardManager", cardManager);
  bind.Optional("ownership", ownership);
  bind.Action("CardPressed", std::function([this](Object&) { CardPressed(); }));
}

void CardManagerRowCellView::SetData(const CardModel& card) {
  container->SetActive(card != nullptr);
  if (!card) return;
  if (card != cardManager->cardModel) {
    cardManager->CardRecycled();
    cardManager->cardModel = card;
    cardManager->object().SetActive(false);
  }
  cardManager->UpdateProtectedOverlay();
  if (ownership) ownership->Show(card, cardManager->forceOwned);
}

void CardManagerRowCellView::LoadCardModel() {
  if (!container->ActiveSelf()) return;
  cardManager->object().SetActive(true);
  cardManager->ComposeCardModel();
}

void CardManagerRowCellView::RefreshCellView() {
  if (!container->ActiveSelf()) return;
  if (ccvc && ccvc->refreshFromZoomedView) return cardManager->UpdateProtectedOverlay();
  SetData(cardManager->cardModel);
  cardManager->ComposeCardModel();
}

void CardManagerRowCellView::CardPressed() {
  if (ccvc) ccvc->ZoomInOnCardModel(cardManager->cardModel);
}
