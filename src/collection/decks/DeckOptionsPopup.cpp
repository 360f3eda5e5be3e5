#include "collection/decks/DeckOptionsPopup.h"

#include "cards/decks/DeckName.h"
#include "collection/decks/DeckBuildingCollectionView.h"
#include "collection/decks/DeckSceneController.h"
#include "collection/decks/DeckStatsView.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "social/sharing/ShareViewController.h"

namespace {
Registered<DeckOptionsPopup> registered;
}  // namespace

void DeckOptionsPopup::Bind(Binder& bind) {
  bind("nameLabel", nameLabel)("editButton", editButton)("customiseButton", customiseButton);
  bind("duplicateButton", duplicateButton)("deleteButton", deleteButton)("sortButtons", sortButtons);
  bind("shareButton", shareButton)("statisticsButton", statisticsButton);
  const auto action = [&](const char* name, std::function<void(DeckSceneController&)> work) {
    bind.Action(name, std::function([this, work = std::move(work)](Object&) { Do(work); }));
  };
  action("EditDeckButtonPressed", [](DeckSceneController& scene) { scene.EditDeckButtonPressed(); });
  action("CustomisePressed", [](DeckSceneController& scene) { scene.EditDeckCustomisation(); });
  action("DuplicatePressed", [this](DeckSceneController& scene) { scene.CopyDeck(deck); });
  action("DeletePressed", [this](DeckSceneController& scene) { scene.DeleteDeck(deck); });
  action("StatisticsPressed", [this](DeckSceneController&) { DeckStatsView::Open(deck.DeckCardModels()); });
  action("SharePressed", [this](DeckSceneController&) { ShareViewController::ShareDeck(deck); });
  const auto sort = [&](const char* name, void (DeckSlots::*order)()) {
    action(name, [this, order](DeckSceneController&) {
      if (deckBuilder) deckBuilder->Sort(order);
    });
  };
  sort("SortByRarityPressed", &DeckSlots::SortByRarity);
  sort("SortByAlbumPressed", &DeckSlots::SortByAlbum);
}

void DeckOptionsPopup::SetupPopup(DeckSceneController& scene, const RWDeck& newDeck) {
  deckSceneController = scene;
  deck = newDeck;
  nameLabel->SetText(DeckName::Of(deck));
  duplicateButton->SetActive(scene.HasRoom());
  const bool hasCards =
      std::ranges::any_of(deck.DeckCardModels(), [](const auto& card) { return card != nullptr; });
  shareButton->SetInteractable(hasCards);
  statisticsButton->SetInteractable(hasCards);
}

void DeckOptionsPopup::SetupForBuilding(DeckSceneController& scene, DeckBuildingCollectionView& builder,
                                        const RWDeck& newDeck) {
  SetupPopup(scene, newDeck);
  deckBuilder = builder;
  editButton->SetActive(false);
  duplicateButton->SetActive(false);
  deleteButton->SetActive(false);
  sortButtons->SetActive(true);
  customiseButton->SetActive(!deck.key.empty());  // a new one gets them when it is saved
}

void DeckOptionsPopup::Do(const std::function<void(DeckSceneController&)>& action) {
  if (deckSceneController) action(*deckSceneController);
  Close();
}
