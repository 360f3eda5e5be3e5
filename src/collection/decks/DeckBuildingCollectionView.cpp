#include "collection/decks/DeckBuildingCollectionView.h"

#include "app/Localised.h"
#include "cards/decks/DeckCardSlotsViewController.h"
#include "cards/views/CardManagerView.h"
#include "collection/decks/CardReplaceRemovePopup.h"
#include "collection/decks/DeckStatsView.h"
#include "collection/decks/EnergyCurve.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "ui/navigation/BackHandler.h"
#include "ui/widgets/Carry.h"
#include "ui/widgets/CarryTarget.h"

namespace {
Registered<DeckBuildingCollectionView> registered;
Registered<DeckCardManagerRowCellView> cell;
}  // namespace

void DeckBuildingCollectionView::Bind(Binder& bind) {
  CardCollectionViewController::Bind(bind);
  bind("deckCardSlotsView", deckCardSlotsView)("energyCurve", energyCurve);
  bind("deckNameLabel", deckNameLabel)("progressBarText", progressBarText)("progressBar", progressBar);
  bind("fullHint", fullHint)("undoButton", undoButton)("clearAllButton", clearAllButton);
  bind("autoCompleteButton", autoCompleteButton)("saveButton", saveDeckButton);
  bind.Action("SaveDeckButtonPressed", std::function([this](Object&) { savePressed(); }));
  bind.Action("ExitDeckBuildingEditMode", std::function([this](Object&) { exitPressed(); }));
  bind.Action("UndoButtonPressed", &DeckBuildingCollectionView::UndoButtonPressed);
  bind.Action("ClearDeckPressed", &DeckBuildingCollectionView::ClearDeckPressed);
  bind.Action("AutoCompleteDeckButtonPressed", &DeckBuildingCollectionView::AutoCompleteDeckButtonPressed);
  bind.Action("DeckOptionsButtonPressed", std::function([this](Object&) { optionsPressed(); }));
  bind.Action("ShowDeckStats", &DeckBuildingCollectionView::ShowDeckStats);
}

void DeckBuildingCollectionView::Start() {
  CardCollectionViewController::Start();
  deckCardSlotsView->slotPressed.Add(this, &DeckBuildingCollectionView::SlotPressed);
  deckCardSlotsView->cardDropped.Add(this, &DeckBuildingCollectionView::CardDropped);
  // A card carried out of the deck and dropped on the list has left the deck.
  auto& list = scroller->object().GetOrAdd<CarryTarget>();
  list.takes = [this](const Carry& thing) { return thing.object().IsInside(deckCardSlotsView->object()); };
  list.dropped.Add(this, [this](Carry& thing) {
    slots.Remove(thing.object().GetInChildren<CardManagerView>()->cardModel->id);
    UpdateDeck();
  });
}

void DeckBuildingCollectionView::Open(const std::vector<int>& cards, const std::string& deckName) {
  slots.Load(cards);
  SetDeckName(deckName);
  UpdateDeck();
}

void DeckBuildingCollectionView::SetDeckName(const std::string& name) { deckNameLabel->SetText(name); }

void DeckBuildingCollectionView::Resume(const std::vector<int>& cards) {
  slots.Change(cards);
  UpdateDeck();
}

void DeckBuildingCollectionView::UpdateDeck() {
  deckCardSlotsView->UpdateViewWithDeck(slots);
  energyCurve->Show(slots.Cards());
  progressBarText->SetText(fmt::format("{}/{}", slots.Count(), slots.Size()));
  KillTweens(progressBar);
  const float full = static_cast<float>(slots.Count()) / static_cast<float>(slots.Size());
  TweenTo(progressBar, Property::AnchorMax, {full, 1}, 0.5);
  undoButton->SetInteractable(slots.CanUndo());
  clearAllButton->SetInteractable(slots.Count() > 0);
  const auto isMissing = [this](const CardModel& card) { return !slots.Has(card->id); };
  autoCompleteButton->SetInteractable(!slots.IsFull() &&
                                      std::ranges::any_of(Lists().searchCardModels, isMissing));
  saveDeckButton->SetInteractable(slots.Count() > 0);
  scroller->RefreshActiveCellViews();
  changed();
}

// --- The player's moves ---

void DeckBuildingCollectionView::ZoomInOnCardModel(const CardModel& card) {
  const bool hadRoom = slots.Add(*card);
  fullHint->SetActive(!hadRoom);
  if (!hadRoom) fullHintShown = After(3, [this] { fullHint->SetActive(false); });
  UpdateDeck();
  touched();
}

void DeckBuildingCollectionView::SlotPressed(int slot) {
  touched();
  if (const CardModel card = slots.At(slot)) return ShowLargeCard(card);
  slots.Select(slots.Selected() == slot ? DeckSlots::noSlot : slot);
  UpdateDeck();
}

void DeckBuildingCollectionView::ShowLargeCard(const CardModel& card) {
  auto& popup = CardReplaceRemovePopup::Open(card);
  const auto change = [this](std::function<void()> work) {
    return [self = Ref(this), work = std::move(work)] {
      if (!self) return;
      work();
      self->UpdateDeck();
    };
  };
  if (!slots.Has(card->id)) {
    if (!slots.IsFull()) popup.add = change([this, card] { slots.Add(*card); });
    return;
  }
  popup.replace = change([this, card] { slots.Select(slots.SlotOf(card->id)); });
  popup.remove = change([this, card] { slots.Remove(card->id); });
}

void DeckBuildingCollectionView::CardDropped(int slot, CardModel card) {
  slots.Put(*card, slot);
  UpdateDeck();
}

void DeckBuildingCollectionView::AutoCompleteDeckButtonPressed() {
  slots.AutoComplete(Lists().searchCardModels);
  UpdateDeck();
  touched();
}

void DeckBuildingCollectionView::UndoButtonPressed() {
  slots.Undo();
  UpdateDeck();
}

void DeckBuildingCollectionView::ClearDeckPressed() {
  slots.ClearAll();
  UpdateDeck();
}

void DeckBuildingCollectionView::Sort(void (DeckSlots::*order)()) {
  (slots.*order)();
  UpdateDeck();
}

void DeckBuildingCollectionView::ShowDeckStats() { DeckStatsView::Open(slots.Cards()); }

// --- Cards of the list ---

void DeckCardManagerRowCellView::Bind(Binder& bind) {
  CardManagerRowCellView::Bind(bind);
  bind("inDeckMark", inDeckMark);
}

void DeckCardManagerRowCellView::Awake() {
  auto& carry = *object().GetInChildren<Carry>();
  // Held without being carried anywhere, a card wants to be read.
  carry.released.Add(this, [this, &carry] {
    if (!carry.IsOver(object()) || !ccvc) return;
    static_cast<DeckBuildingCollectionView*>(ccvc.Get())->ShowLargeCard(cardManager->cardModel);
  });
}

void DeckCardManagerRowCellView::SetData(const CardModel& card) {
  CardManagerRowCellView::SetData(card);
  const auto* builder = static_cast<DeckBuildingCollectionView*>(ccvc.Get());
  inDeckMark->SetActive(card && builder && builder->slots.Has(card->id));
}
