#include "collection/decks/SharedDeckView.h"

#include "collection/decks/CardReplaceRemovePopup.h"
#include "collection/decks/DeckCardSlotsViewController.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<SharedDeckView> registered;
}

void SharedDeckView::Bind(Binder& bind) {
  bind("titleLabel", titleLabel)("makerLabel", makerLabel)("descriptionLabel", descriptionLabel);
  bind("deckCardSlotsView", deckCardSlotsView);
  bind.Action("CopyDeckButtonPressed", &SharedDeckView::CopyDeckButtonPressed);
}

SharedDeckView& SharedDeckView::Open(const RWDeck& deck, const std::string& maker,
                                     const std::string& description) {
  auto& view = CanvasOverlay::Instance()->Open<SharedDeckView>("DeckBuilding/SharedDeckView");
  view.deck = deck;
  view.titleLabel->SetText(deck.name);
  view.makerLabel->SetText(maker);
  view.makerLabel->object().SetActive(!maker.empty());
  view.descriptionLabel->SetText(description);
  view.descriptionLabel->object().SetActive(!description.empty());
  DeckSlots slots;
  slots.Load(deck.cards);
  view.deckCardSlotsView->UpdateViewWithDeck(slots);
  view.deckCardSlotsView->slotPressed.Add(&view, [slots](int slot) {
    if (const CardModel card = slots.At(slot)) CardReplaceRemovePopup::Open(card);
  });
  return view;
}

void SharedDeckView::CopyDeckButtonPressed() {
  copied(deck);
  Close();
}
