// The part of DeckSceneController that leads into the deck builder and out of it.
#include "account/Customer.h"
#include "app/Localised.h"
#include "cards/decks/DeckName.h"
#include "cards/ownership/CardSummaryManager.h"
#include "collection/decks/DeckBuildingCollectionView.h"
#include "collection/decks/DeckBuildingTutorialController.h"
#include "collection/decks/DeckOptionsPopup.h"
#include "collection/decks/DeckSaveController.h"
#include "collection/decks/DeckSceneController.h"
#include "engine/core/Tweens.h"
#include "engine/core/World.h"
#include "engine/ui/Templates.h"
#include "progression/tasks/TasksManager.h"
#include "store/shop/LoadBuyProductView.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/popups/BasicPopupController.h"

namespace {
constexpr double slide = 0.3;
}

bool DeckSceneController::RefusedByTutorial() const {
  if (!tutorial->CheckDeckBuildingLocked()) return false;
  tutorial->ShowUnlockPopup();
  return true;
}

void DeckSceneController::NewDeckButtonPressed() {
  if (RefusedByTutorial()) return;
  if (!HasRoom()) return ShowLimitPopup();
  duplicatedDeck = false;
  OpenBuilder({}, "UNTITLED DECK");
}

void DeckSceneController::EditDeckButtonPressed() {
  if (RefusedByTutorial() || !selectedDeck) return;
  duplicatedDeck = false;
  OpenBuilder(*selectedDeck, DeckName::Of(*selectedDeck));
}

void DeckSceneController::CopyDeck(const RWDeck& deck) {
  if (!dataLoaded) return LoadDecks([this, deck] { CopyDeck(deck); });
  if (saving) return;
  if (deckBuilder) return AskToLeaveBuilder([this, deck] { CopyDeck(deck); });
  if (!HasRoom()) return ShowLimitPopup();
  RWDeck copy = deck;
  copy.key.clear();
  copy.created = nullptr;
  duplicatedDeck = true;
  OpenBuilder(std::move(copy), "UNTITLED DECK");
}

void DeckSceneController::ShowLimitPopup() {
  BasicPopupController::Ask(Localised::Of("Max Decks"),
                            Localised::Of("Delete a deck that you no longer need, or get more room."),
                            "More room")
      .Then(this, [](bool more) {
        if (more) LoadBuyProductView::ShowViewWithProductCode("deck_slots", "decks");
      });
}

void DeckSceneController::OpenBuilder(RWDeck deck, const std::string& title) {
  if (deckBuilder) return;
  deckBeingBuilt = std::move(deck);
  // Over all that the scene has, its bars too.
  Object& scene = *world().scenes.Root(world().scenes.SceneOf(object()));
  deckBuilder = Templates::Create<DeckBuildingCollectionView>("DeckBuilding/DeckBuilder", scene);
  deckBuilder->Open(deckBeingBuilt->cards, deckBeingBuilt->key.empty() ? Localised::Of(title) : title);
  deckBuilder->savePressed.Add(this, &DeckSceneController::SaveDeckButtonPressed);
  deckBuilder->changed.Add(this, [this] {
    Customer* player = Customer::Instance();
    if (!player || !deckBuilder) return;
    const bool toLose = duplicatedDeck || deckBuilder->slots.ChangesMade();
    player->Get<DeckDraft>() =
        toLose ? DeckDraft{deckBeingBuilt, deckBuilder->slots.Ids(), duplicatedDeck} : DeckDraft();
  });
  deckBuilder->exitPressed.Add(this, &DeckSceneController::ExitDeckBuildingEditMode);
  deckBuilder->optionsPressed.Add(this, [this] {
    RWDeck deck = *deckBeingBuilt;
    deck.cards = deckBuilder->slots.Ids();
    if (deck.name.empty()) deck.name = Localised::Of("UNTITLED DECK");
    CanvasOverlay::Instance()
        ->Open<DeckOptionsPopup>("DeckBuilding/DeckOptionsPopup")
        .SetupForBuilding(*this, deck);
  });
  tutorial->BuilderOpened(*deckBuilder, deckBeingBuilt->key.empty());
  Object& view = deckBuilder->object();
  view.rect.SetAnchoredPosition({0, -scene.rect.Height()});
  TweenTo(view, Property::AnchoredY, 0, slide).Ease(Easing::OutCubic);
}

void DeckSceneController::ResumeBuilding() {
  DeckDraft& kept = Customer::Instance()->Get<DeckDraft>();
  if (!kept.deck || deckBuilder) return;
  const DeckDraft draft = std::exchange(kept, {});
  RWDeck deck = *draft.deck;
  deck.cards.clear();
  const auto saved = std::ranges::find(decksList, deck.key, &RWDeck::key);
  if (saved != decksList.end()) deck = *saved;  // which may have been played with since
  duplicatedDeck = draft.duplicated;
  OpenBuilder(deck, deck.key.empty() ? "UNTITLED DECK" : DeckName::Of(deck));
  deckBuilder->Resume(draft.cards);
}

void DeckSceneController::CloseBuilder() {
  if (Customer* player = Customer::Instance()) player->Get<DeckDraft>() = {};
  if (deckBuilder) {
    Object& view = deckBuilder->object();
    TweenTo(view, Property::AnchoredY, -view.rect.Height(), slide)
        .Ease(Easing::InCubic)
        .OnComplete([view = Ref(view)] { view->Destroy(); });
  }
  deckBuilder = nullptr;
  deckBeingBuilt.reset();
  duplicatedDeck = unansweredSave = false;
  LoadDecks();  // another device may have changed them meanwhile
}

void DeckSceneController::LeaveBuilder() {
  if (deckBeingBuilt && unansweredSave) DeckFirebaseManager::GiveUpWrite(deckBeingBuilt->key, selectedDeck);
  CloseBuilder();
}

void DeckSceneController::ExitDeckBuildingEditMode() {
  if (deckBuilder && !saving) AskToLeaveBuilder([] {});
}

void DeckSceneController::AskToLeaveBuilder(std::function<void()> afterwards) {
  if (!deckBuilder->slots.ChangesMade() && !duplicatedDeck) {
    LeaveBuilder();
    return afterwards();
  }
  BasicPopupController::Ask(Localised::Of("Leave without saving?"),
                            Localised::Of("Your changes to this deck will be lost."), "Leave")
      .Then(this, [this, afterwards = std::move(afterwards)](bool leave) {
        if (!leave) return;
        LeaveBuilder();
        afterwards();
      });
}

// --- Saving ---

void DeckSceneController::SaveDeckButtonPressed() {
  if (!deckBuilder || saving) return;
  deckBeingBuilt->cards = deckBuilder->slots.Ids();
  if (!deckBeingBuilt->key.empty()) return DirectlySaveDeck();
  auto& screen = CanvasOverlay::Instance()->Open<DeckSaveController>("DeckBuilding/DeckSave");
  screen.Setup(*deckBeingBuilt, duplicatedDeck ? "Duplicate Deck" : "SAVE DECK");
  screen.saved.Add(this, [this, isOwnWork = !duplicatedDeck](const RWDeck& deck) {
    if (isOwnWork) TasksManager::Report(TasksManager::DECK);
    UpdateDecksListWithDeck(deck);
  });
}

// The decks on show change only once the deck is kept.
void DeckSceneController::DirectlySaveDeck() {
  saving = true;
  DeckFirebaseManager::WriteDeckToFirebase(*this, *deckBeingBuilt, [this](bool written) {
    saving = false;
    unansweredSave = !written;
    if (written) return UpdateDecksListWithDeck(RWDeck(*deckBeingBuilt));
    CanvasOverlay::ShowErrorMessage(Localised::Of("The deck could not be saved. Please try again."));
  });
}

void DeckSceneController::EditDeckCustomisation() {
  if (!selectedDeck) return;
  auto& screen = CanvasOverlay::Instance()->Open<DeckSaveController>("DeckBuilding/DeckSave");
  screen.Setup(*selectedDeck, "SAVE DECK");
  screen.saved.Add(this, [this](const RWDeck& deck) {
    KeepDeck(deck);
    if (!deckBuilder) return;
    deckBeingBuilt = deck;  // whose cards are still being changed
    deckBuilder->SetDeckName(DeckName::Of(deck));
    deckBuilder->changed();
  });
}

void DeckSceneController::UpdateDecksListWithDeck(const RWDeck& deck) {
  CloseBuilder();
  KeepDeck(deck);
}

void DeckSceneController::KeepDeck(const RWDeck& deck) {
  const auto same = std::ranges::find(decksList, deck.key, &RWDeck::key);
  if (same != decksList.end()) {
    *same = deck;
  } else {
    decksList.insert(decksList.begin() + std::min<ptrdiff_t>(1, std::ssize(decksList)), deck);
  }
  UpdateViewWithDeck(deck);
}

void DeckSceneController::DeleteDeck(const RWDeck& deck) {
  BasicPopupController::Warn(Localised::Of("Delete deck?"), DeckName::Of(deck), "Delete")
      .Then(this, [this, key = deck.key](bool yes) {
        if (!yes) return;
        DeckFirebaseManager::DeleteFirebaseDeck(key);
        std::erase_if(decksList, [&](const RWDeck& one) { return one.key == key; });
        selectedDeck.reset();
        if (!decksList.empty()) return UpdateViewWithDeck(RWDeck(decksList.front()));
        if (Customer* player = Customer::Instance()) player->deck.reset();
        ShowSelectedDeck();
      });
}

void DeckSceneController::DeckOptionsButtonPressed() {
  if (!selectedDeck || RefusedByTutorial()) return;
  CanvasOverlay::Instance()
      ->Open<DeckOptionsPopup>("DeckBuilding/DeckOptionsPopup")
      .SetupPopup(*this, *selectedDeck);
}
