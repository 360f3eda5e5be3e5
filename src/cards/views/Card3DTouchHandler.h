#pragma once
#include "engine/ui/Pointer.h"

// A card that lies before the player: a finger drags it about, and a flick sends it a little further. Let go
// slowly, it returns to where it was taken up.
class Card3DTouchHandler : public Component, public DragHandler {
 public:
  bool OnBeginDrag(Pointer& pointer) override;
  void OnDrag(Pointer& pointer) override;
  void OnEndDrag(Pointer& pointer) override;

 private:
  Vec2 startPosition, lastPosition, flickPosition;
  Vec2 clickOffset;  // from the finger to the card's middle
  bool flick = false;

  void MoveTo(Vec2 place, double seconds);
};
