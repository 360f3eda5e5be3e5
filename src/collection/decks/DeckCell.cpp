#include "collection/decks/DeckCell.h"

#include "app/Localised.h"
#include "cards/decks/DeckName.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "ui/images/ImageManager.h"

namespace {
Registered<DeckCell> registered;
Registered<NewDeckCell> newDeck;
}  // namespace

void DeckCell::Bind(Binder& bind) {
  bind("deckContainerImage", deckContainerImage)("deckCardbackImage", deckCardbackImage);
  bind("nameLabel", nameLabel)("bannerLabel", bannerLabel);
  bind("selectedBorder", selectedBorder)("banner", banner);
  bind.Action("DeckSlotCellButtonPressed", std::function([this](Object&) {
                const auto call = pressed;  // the press gives the cell another one
                call();
              }));
}

void DeckCell::SetData(const RWDeck& deck, const DeckBanners& banners, std::function<void()> newPressed) {
  pressed = std::move(newPressed);
  nameLabel->SetText(DeckName::Of(deck));
  selectedBorder->SetActive(banners.selected);
  const char* text = banners.incomplete   ? "INCOMPLETE"
                     : banners.lastPlayed ? "LAST PLAYED"
                     : banners.fresh      ? "NEW"
                                          : "";
  banner->SetActive(*text != 0);
  bannerLabel->SetText(Localised::Of(text));
  sleeve = deck.Sleeve();
  cardBack = deck.CardBack();
  if (active) LoadDeckImage();
}

void DeckCell::LoadDeckImage() {
  ImageManager::LoadImageForKey(DeckCosmetics::SleevePicture(sleeve), deckContainerImage);
  ImageManager::LoadImageForKey(DeckCosmetics::GameCardBackPicture(cardBack, 'q'), deckCardbackImage);
}

void NewDeckCell::Bind(Binder& bind) {
  bind("label", label)("lockIcon", lockIcon);
  bind.Action("NewDeckButtonPressed", std::function([this](Object&) { pressed(); }));
  object().GetInChildren<Button>()->refused.Add(this, [this] { pressed(); });  // and is told why
}

void NewDeckCell::SetData(const std::string& text, bool locked, bool possible,
                          std::function<void()> newPressed) {
  pressed = std::move(newPressed);
  label->SetText(text);
  lockIcon->SetActive(locked);
  object().GetInChildren<Button>()->SetInteractable(possible);
}
