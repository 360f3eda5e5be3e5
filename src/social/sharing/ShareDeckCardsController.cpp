#include "social/sharing/ShareDeckCardsController.h"

#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "app/Numbers.h"
#include "cards/decks/DeckCardSlotsViewController.h"
#include "cards/decks/DeckName.h"
#include "cards/decks/DeckSharingRequests.h"
#include "cards/decks/DeckStats.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "links/DynamicLinkHandler.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {
Registered<ShareDeckCardsController> registered;
}

void ShareDeckCardsController::Bind(Binder& bind) {
  bind("deckCardSlotsView", deckCardSlotsView)("deckImage", deckImage)("deckCardBack", deckCardBack);
  bind("deckNameLabel", deckNameLabel)("deckCodeLabel", deckCodeLabel)("energyLabel", energyLabel);
  bind("powerLabel", powerLabel)("powerPerEnergyLabel", powerPerEnergyLabel);
}

void ShareDeckCardsController::Show(const RWDeck& deck) {
  deckNameLabel->SetText(DeckName::Of(deck));
  ImageManager::LoadImageForKey(DeckCosmetics::SleevePicture(deck.Sleeve()), deckImage);
  ImageManager::LoadImageForKey(DeckCosmetics::CardBackPicture(deck.CardBack()), deckCardBack);
  DeckSlots slots;
  slots.Load(deck.cards);
  deckCardSlotsView->UpdateViewWithDeck(slots);
  ShowNumbers(slots.Cards());
  std::vector<int> cards;
  for (const CardModel& shared : slots.Cards())
    if (shared) cards.push_back(shared->id);
  Send<SendDeckCodeRequest>(cards).Then(this, [this](const auto& request) {
    failed = !request->succeeded;
    deckCode = AppStaticData::Get().sharedDeckCode = request->answer;
    deckCodeLabel->SetText(deckCode);
  });
}

// An empty slot counts as a card without either.
void ShareDeckCardsController::ShowNumbers(const CardList& slots) {
  const DeckStats stats(slots);
  const auto power = static_cast<float>(stats.power.Total()),
             energy = static_cast<float>(stats.energy.Total());
  const auto count = static_cast<float>(slots.size());
  energyLabel->SetText(Numbers::Decimal(energy / count, 1));
  powerLabel->SetText(Numbers::Decimal(power / count, 1));
  powerPerEnergyLabel->SetText(Numbers::Decimal(energy == 0 ? power : power / energy, 1));
}

void ShareDeckCardsController::GetText(std::function<void(const std::string&)> got) {
  DynamicLinkHandler::ShareDynamicLink(DynamicLinkHandler::Deck,
                                       [code = deckCode, got = std::move(got)](const std::string& link) {
                                         got(Localised::Of("SHARE_DECK_CHECK_OUT", link, code));
                                       });
}

void ShareDeckCardsController::OnDestroy() {
  if (World::Exists()) AppStaticData::Get().sharedDeckCode.clear();
}
