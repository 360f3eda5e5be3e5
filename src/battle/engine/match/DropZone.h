#pragma once
#include "battle/engine/rules/GameCard.h"

class GameMaster;

// What dragging cards does to the match. The screen says which card is held over which slot, and moves its
// views by what comes of it.
class DropZone {
 public:
  enum class Drop {
    Placed,
    BackToHand,
    Locked,           // back in the hand, and the player is told why
    NotEnoughEnergy,  // the same
    Ignored,          // cards can't move now
  };

  explicit DropZone(GameMaster& gameMaster) : gameMaster(gameMaster) {}

  // The card is let go; NONE stands for everywhere but the slots.
  Drop EndDrag(GameCard& card, CardInPlaySlot over);
  // The card rests over a slot, on its right or left half: whoever is there makes room, away from that half.
  void CardHovered(GameCard& held, CardInPlaySlot over, bool onRightHalf);

 private:
  bool MoveCardToSlot(GameCard& held, int from, int to);
  GameCard* CardIn(int slot) const;

  GameMaster& gameMaster;
};
