#include "collection/decks/DeckOptionsPopup.h"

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
  bind("nameLabel", nameLabel)("duplicateButton", duplicateButton);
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
}

void DeckOptionsPopup::SetupPopup(DeckSceneController& scene, const RWDeck& newDeck) {
  deckSceneController = scene;
  deck = newDeck;
  nameLabel->SetText(deck.name);
  duplicateButton->SetActive(scene.HasRoom());
  const bool hasCards =
      std::ranges::any_of(deck.DeckCardModels(), [](const auto& card) { return card != nullptr; });
  shareButton->SetInteractable(hasCards);
  statisticsButton->SetInteractable(hasCards);
}

void DeckOptionsPopup::Do(const std::function<void(DeckSceneController&)>& action) {
  if (deckSceneController) action(*deckSceneController);
  Close();
}
