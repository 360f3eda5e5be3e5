#pragma once
#include "battle/view/GameCardManagerView.h"
#include "engine/ui/Pointer.h"

class CardTable;

// Lets the player move a card: from the hand into a slot, from slot to slot, and back. A press that isn't a
// drag zooms it, however long it lasts.
class Draggable : public Component, public PressHandler, public DragHandler, public ClickHandler {
 public:
  static constexpr double hoverThreshold = 0.1;  // a finger that rests this long asks a card to make room

  bool dragBegan = false;

  void OnPointerDown(Pointer& pointer) override;
  void OnPointerClick(Pointer&) override;
  bool OnBeginDrag(Pointer& pointer) override;
  void OnDrag(Pointer& pointer) override;
  // Nothing is under a finger that the system took away.
  void OnEndDrag(Pointer& pointer) override { pointer.hovered ? EndDrag() : CancelDrag(); }
  // Lets go where the card is; also when the turn ends under the finger.
  void EndDrag();
  // Puts the card back where it was.
  void CancelDrag();

  void Awake() override;
  void Update() override;
  void OnDisable() override { CancelDrag(); }

 private:
  // Of the size on the table. Over a slot that takes the card, the slot's frame is seen round it.
  static constexpr float lift = 1.25f, overSlot = 0.92f;

  Ref<GameCardManagerView> view;
  Ref<CardTable> table;
  Vec2 finger;
  Vec2 grip;  // from the finger to the card's centre
  double restsSince = 0;
  bool askedForRoom = false;
  bool isOverSlot = false;

  void Move();
  void Lift();
  void StopDragging();
};
