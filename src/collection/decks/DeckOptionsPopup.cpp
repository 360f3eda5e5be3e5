#include "collection/decks/DeckOptionsPopup.h"

#include "cards/decks/DeckName.h"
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
  bind("duplicateButton", duplicateButton)("deleteButton", deleteButton);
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
  action("SortByRarityPressed", [](DeckSceneController& scene) { scene.Sort(&DeckSlots::SortByRarity); });
  action("SortByAlbumPressed", [](DeckSceneController& scene) { scene.Sort(&DeckSlots::SortByAlbum); });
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

void DeckOptionsPopup::SetupForBuilding(DeckSceneController& scene, const RWDeck& newDeck) {
  SetupPopup(scene, newDeck);
  editButton->SetActive(false);
  duplicateButton->SetActive(false);
  deleteButton->SetActive(false);
  customiseButton->SetActive(!deck.key.empty());  // a new one gets them when it is saved
}

void DeckOptionsPopup::Do(const std::function<void(DeckSceneController&)>& action) {
  if (deckSceneController) action(*deckSceneController);
  Close();
}
