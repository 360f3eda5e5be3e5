#include "battle/view/Draggable.h"

#include "battle/view/CardTable.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/audio/Sounds.h"

namespace {
Registered<Draggable> registered;
}

void Draggable::Awake() {
  view = object().Get<GameCardManagerView>();
  table = object().GetInParent<CardTable>();
  world().paused.Add(this, [this](bool paused) {
    if (paused) CancelDrag();
  });
}

void Draggable::OnPointerDown(Pointer& pointer) { finger = pointer.position; }

void Draggable::OnPointerClick(Pointer&) {
  if (view->gameCard) table->Tap(*view->gameCard);
}

bool Draggable::OnBeginDrag(Pointer& pointer) {
  if (!view->gameCard || table->EnlargesHand(*view->gameCard) || !table->CanTake(*view->gameCard))
    return true;  // nothing else may take the finger
  dragBegan = true;
  finger = pointer.position;
  grip = view->object().rect.Position().Flat() - pointer.pressPosition;
  Sounds::Play("Card Draw");
  table->cardsMove();
  object().SetAsLastSibling();
  isOverSlot = false;
  Lift();
  view->cardActiveAnim->ScaleUpParticles(2.5f, 0.2);
  Move();
  return true;
}

void Draggable::Lift() {
  KillTweens(object());
  TweenTo(object(), Property::Scale, table->TableScale(*view) * (isOverSlot ? overSlot : lift), 0.1);
}

void Draggable::Move() {
  const bool isOver = table->DragChanged(*view, finger);
  if (isOver != std::exchange(isOverSlot, isOver)) Lift();
}

void Draggable::OnDrag(Pointer& pointer) {
  if (!dragBegan) return;
  finger = pointer.position;
  restsSince = world().clock.time;
  askedForRoom = false;
  Move();
}

void Draggable::Update() {
  if (!dragBegan) return;
  // The card hangs from where it was taken, and its centre comes to the finger.
  grip = grip * std::pow(0.001f, static_cast<float>(world().clock.delta));
  const Vec2 place = finger + grip;
  object().rect.SetPosition({place.x, place.y, 0});
  if (askedForRoom || world().clock.time - restsSince < hoverThreshold) return;
  askedForRoom = true;
  table->MakeRoom(*view, finger);
  Move();
}

void Draggable::StopDragging() {
  dragBegan = false;
  view->cardActiveAnim->ScaleDownParticles(0.2);
  table->DragEnded();
}

void Draggable::EndDrag() {
  if (!dragBegan) return;
  StopDragging();
  if (view->gameCard) table->Drop(*view, finger);
}

void Draggable::CancelDrag() {
  if (!dragBegan || !table) return;
  StopDragging();
  if (view->gameCard) table->ReturnCard(*view);
}
