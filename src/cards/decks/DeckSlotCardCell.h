#pragma once
#include "cards/db/DatabaseManager.h"
#include "engine/core/Object.h"

class CardManagerView;
class Carry;

// One place of a deck: its card, or the empty frame. While the deck is built, cards are dropped here and
// carried away.
class DeckSlotCardCell : public Component {
 public:
  int index = 0;
  Event<int> pressed;             // its index
  Event<int, CardModel> dropped;  // a card, onto this slot

  void SetData(const CardModel& card, bool selected);  // null for an empty slot
  void SetInEditMode(bool editing);
  void Bind(Binder& bind) override;

 private:
  Ref<CardManagerView> cardManager;
  Ref<Carry> container;
  Ref<Object> selectedBorder;
  void CardSlotPressed() { pressed(index); }
  void Dropped(Carry& thing);
};
