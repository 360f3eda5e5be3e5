#include "cards/lists/CardManagerRowCellView.h"

#include "cards/lists/CardCollectionViewController.h"
#include "cards/lists/CardOwnershipView.h"
#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<CardManagerRowCellView> registered;
}

void CardManagerRowCellView::Bind(Binder& bind) {
  bind("container", container)("cardManager", cardManager);
  bind.Optional("ownership", ownership);
  bind.Action("CardPressed", std::function([this](Object&) { CardPressed(); }));
  bind.Action("ZoomCardIn", std::function([this](Object&) { ZoomCardIn(); }));
  bind.Action("ZoomCardOut", std::function([this](Object&) { ZoomCardOut(); }));
}

void CardManagerRowCellView::SetData(const CardModel& card) {
  container->SetActive(card != nullptr);
  if (!card) return;
  if (card != cardManager->cardModel) {
    cardManager->CardRecycled();
    cardManager->cardModel = card;
    cardManager->object().SetActive(false);
    object().CountAsNew();
  }
  cardManager->UpdateNeedTag();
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
  SetData(cardManager->cardModel);
  if (!ccvc || !ccvc->refreshFromZoomedView) cardManager->ComposeCardModel();
}

void CardManagerRowCellView::CardPressed() {
  if (ccvc) ccvc->ZoomInOnCardModel(cardManager->cardModel);
}

// --- Growing in place ---

void CardManagerRowCellView::ZoomCardIn() {
  if (zoomIn || !zoomView) return;
  zoomIn = true;
  zoomView->SetActive(true);
  const RectTransform& rect = cardManager->object().rect;
  ownPlace = {rect.AnchorMin(), rect.AnchorMax(), rect.AnchoredPosition(), rect.SizeDelta()};
  MoveCard(zoomView->Child(0), {.anchorMax = {1, 1}}).OnComplete([this] { ShowToRead(true); });
}

// The small card has grown, but its ability is still missing.
void CardManagerRowCellView::ShowToRead(bool shown) {
  if (!zoomView || zoomView->ChildCount() < 2) return;
  Object& place = zoomView->Child(1);
  place.SetActive(shown);
  if (!shown) return;
  auto& large = *place.Get<CardManagerView>();
  large.forceOwned = cardManager->forceOwned;
  large.showsNeed = cardManager->showsNeed;
  large.LoadCardModel(cardManager->cardModel);
}

void CardManagerRowCellView::ZoomCardOut() {
  if (!std::exchange(zoomIn, false)) return;
  ShowToRead(false);
  MoveCard(*container, ownPlace).OnComplete([this] {
    cardManager->object().SetAsFirstSibling();  // below its tags
    if (zoomView) zoomView->SetActive(false);
  });
}

Tween CardManagerRowCellView::MoveCard(Object& parent, const Place& place) {
  constexpr double seconds = 0.15;
  Object& card = cardManager->object();
  KillTweens(card);
  card.SetParent(parent);  // and stays where it is on the screen, to begin with
  TweenTo(card, Property::AnchorMin, place.anchorMin, seconds);
  TweenTo(card, Property::AnchorMax, place.anchorMax, seconds);
  TweenTo(card, Property::SizeDelta, place.sizeDelta, seconds);
  TweenTo(card, Property::Scale, 1, seconds);
  return TweenTo(card, Property::AnchoredPosition, place.anchoredPosition, seconds);
}

void CardManagerRowCellView::OnDisable() {
  if (zoomIn && zoomView) zoomView->SetActive(false);
}

void CardManagerRowCellView::OnDestroy() {
  if (zoomIn && cardManager) cardManager->object().Destroy();  // it isn't in the cell
}
