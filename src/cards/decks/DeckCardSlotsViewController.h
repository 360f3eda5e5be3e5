#pragma once
#include "cards/decks/DeckSlots.h"
#include "engine/core/Object.h"

class DeckSlotCardCell;

// The strip that shows all cards of a deck, as large as its rectangle allows.
//
//   <Object components="DeckCardSlotsViewController" editable="true"/>
class DeckCardSlotsViewController : public Component {
 public:
  Event<int> slotPressed;
  Event<int, CardModel> cardDropped;  // onto a slot

  void UpdateViewWithDeck(const DeckSlots& deck);

  void Bind(Binder& bind) override;
  void OnRectChanged() override { Arrange(); }

 private:
  std::vector<Ref<DeckSlotCardCell>> deckSlotsCardsList;
  bool inEditMode = false;
  void AddCell();
  void Arrange();
};
