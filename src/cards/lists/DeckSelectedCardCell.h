#pragma once
#include "cards/lists/CardManagerRowCellView.h"

// One place in a row of chosen cards: its empty frame, or the card in it. A tap reports the card, a long
// press shows it large.
class DeckSelectedCardCell : public CardManagerRowCellView {
 public:
  int index = 0;  // of the place
  Event<int> pressed;

  void Show(const CardModel& card);  // null empties it
  void CardPressed() override { pressed(index); }
};
