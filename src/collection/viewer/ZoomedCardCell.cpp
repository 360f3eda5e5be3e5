#include "collection/viewer/ZoomedCardCell.h"

#include "cards/lists/CardOwnershipView.h"
#include "cards/views/CardManagerView.h"
#include "collection/viewer/CardInfoModal.h"
#include "collection/viewer/InfoModalStatus.h"
#include "collection/viewer/ViewerSettings.h"
#include "engine/core/Binder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/SizeFitters.h"

namespace {
Registered<ZoomedCardCell> registered;
}

void ZoomedCardCell::Bind(Binder& bind) {
  bind("scrollView", scrollView)("page", page)("cardPlace", cardPlace)("cardArea", cardArea)(
      "infoModals", infoModalContainer);
  bind("cardManagerView", cardManagerView)("ownership", ownership);
  bind.Action("FlipPressed", &ZoomedCardCell::FlipPressed);
  infoModals.clear();
  for (CardInfoModal* panel : page->GetAllInChildren<CardInfoModal>()) infoModals.emplace_back(panel);
}

void ZoomedCardCell::Awake() {
  if (const auto& turns = cardManagerView->flippableObject) turns->rise = 0.02f;  // above it there is no room
}

void ZoomedCardCell::OnRectChanged() {
  if (!page) return;
  // So that a whole card can be seen on a wide screen.
  const float side = world().IsWideScreen() ? 0.22f : 0.09f;
  page->rect.SetAnchors({side, 1}, {1 - side, 1});
}

void ZoomedCardCell::SetCardModel(const CardModel& card) {
  scrollView->SetScrollPosition({});
  if (card != cardModel) {
    cardManagerView->CardRecycled();
    cardManagerView->cardModel = card;
  }
  cardModel = card;
  ShowDetails();
}

void ZoomedCardCell::ShowDetails() {
  ownership->Show(cardModel);
  ToggleThumbnailMode(ViewerSettings::ThumbnailMode());
  LoadModals();
}

void ZoomedCardCell::LoadCardModel() { cardManagerView->ComposeCardModel(); }

void ZoomedCardCell::RefreshCellView() {
  ShowDetails();
  cardManagerView->LoadCardModel(cardModel);  // it may be the player's no longer
  cardManagerView->UpdateProtectedOverlay();
}

void ZoomedCardCell::ToggleThumbnailMode(bool small) {
  const float width = small ? 0.6f : 1;  // of the page's
  cardArea->rect.SetAnchors({(1 - width) / 2, 0}, {(1 + width) / 2, 1});
  cardPlace->SetRatio(CardManagerView::design.x / CardManagerView::design.y / width);
}

void ZoomedCardCell::LoadModals() {
  for (const int id : InfoModalStatus::Order()) {
    for (const auto& panel : infoModals) {
      if (panel->id == id) panel->object().SetAsLastSibling();
    }
  }
  for (const auto& panel : infoModals) panel->Initialise(cardModel);
}

void ZoomedCardCell::FlipPressed() {
  const auto& turns = cardManagerView->flippableObject;
  if (!turns || !turns->Enabled()) return;
  turns->Flip();
  CutOffAround(false);
  After(turns->flipTime, [this] { CutOffAround(true); });
}

// The near side of a turning card reaches beyond the page, and beyond the list of the pages.
void ZoomedCardCell::CutOffAround(bool cuts) {
  for (Object* around = &scrollView->object(); around; around = around->Parent())
    if (auto* edge = around->Get<MaskArea>()) edge->SetEnabled(cuts);
}
