#include "collection/decks/SharedDeckView.h"

#include "cards/decks/DeckCardSlotsViewController.h"
#include "cards/decks/DeckName.h"
#include "collection/decks/CardReplaceRemovePopup.h"
#include "collection/decks/DeckSceneMasterController.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "social/avatars/AvatarHelper.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<SharedDeckView> registered;
}

void SharedDeckView::Bind(Binder& bind) {
  bind("titleLabel", titleLabel)("makerLabel", makerLabel)("descriptionLabel", descriptionLabel);
  bind("avatar", avatar)("avatarRow", avatarRow)("deckCardSlotsView", deckCardSlotsView);
  bind("copyButton", copyButton);
  bind.Action("CopyDeckButtonPressed", &SharedDeckView::CopyDeckButtonPressed);
}

SharedDeckView& SharedDeckView::Open(DeckSceneMasterController* scene, const RWDeck& deck) {
  auto& view = CanvasOverlay::Instance()->Open<SharedDeckView>("DeckBuilding/SharedDeckView");
  view.deckSceneMasterController = scene;
  view.copyButton->SetActive(scene != nullptr);
  view.deck = deck;
  view.titleLabel->SetText(DeckName::Of(deck));
  DeckSlots slots;
  slots.Load(deck.cards);
  view.deckCardSlotsView->UpdateViewWithDeck(slots);
  view.deckCardSlotsView->slotPressed.Add(&view, [slots](int slot) {
    if (const CardModel card = slots.At(slot)) CardReplaceRemovePopup::Open(card);
  });
  return view;
}

void SharedDeckView::ShowMaker(const std::string& text, int64_t customerId) {
  makerLabel->SetText(text);
  makerLabel->object().SetActive(!text.empty());
  avatarRow->SetActive(customerId != 0);
  if (customerId != 0) avatar->LoadAvatarForUser(std::to_string(customerId));
}

void SharedDeckView::ShowDescription(const std::string& text) {
  descriptionLabel->SetText(text);
  descriptionLabel->object().SetActive(!text.empty());
}

void SharedDeckView::CopyDeckButtonPressed() {
  if (!deckSceneMasterController || deckSceneMasterController->CopyDeck(deck)) Close();
}
