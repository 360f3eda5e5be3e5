#pragma once
#include "cards/decks/DeckSlots.h"
#include "cards/lists/CardCollectionViewController.h"
#include "cards/lists/CardManagerRowCellView.h"

class Button;
class DeckCardSlotsViewController;
class EnergyCurve;
class Text;

// The deck builder: the deck above, the player's cards below. A tap puts a card into the deck or takes it
// out, a card can be carried to any place, and whatever happened can be taken back.
class DeckBuildingCollectionView : public CardCollectionViewController {
 public:
  DeckSlots slots;
  // The deck scene decides what these mean.
  Event<> savePressed, exitPressed, optionsPressed;
  Event<> touched;  // a slot or a card
  Event<> changed;

  void Open(const std::vector<int>& cards, const std::string& deckName);
  void SetDeckName(const std::string& name);
  void Sort(void (DeckSlots::*order)());

  void Resume(const std::vector<int>& cards);  // with changes that were never saved

  void CardsShown() override { UpdateDeck(); }
  void ZoomInOnCardModel(const CardModel& card) override;  // a card was tapped
  void ShowLargeCard(const CardModel& card);
  void AutoCompleteDeckButtonPressed();

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<DeckCardSlotsViewController> deckCardSlotsView;
  Ref<EnergyCurve> energyCurve;
  Ref<Text> deckNameLabel, progressBarText;
  Ref<Object> progressBar, fullHint;
  Timer fullHintShown;  // for long enough
  Ref<Button> undoButton, clearAllButton, autoCompleteButton, saveDeckButton;

  void UpdateDeck();
  void SlotPressed(int slot);
  void CardDropped(int slot, CardModel card);
  void UndoButtonPressed();
  void ClearDeckPressed();
  void ShowDeckStats();
};

// A card of the builder's list: marked when it is in the deck, and ready to be carried there.
class DeckCardManagerRowCellView : public CardManagerRowCellView {
 public:
  void SetData(const CardModel& card) override;
  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  Ref<Object> inDeckMark;
};
