#include "battle/engine/match/DropZone.h"

#include "battle/engine/match/GameMaster.h"

GameCard* DropZone::CardIn(int slot) const {
  const GameCards played = gameMaster.myPlayerValues.CardsInPlay();
  const auto found = std::ranges::find(played, static_cast<CardInPlaySlot>(slot), &GameCard::inPlaySlot);
  return found == played.end() ? nullptr : *found;
}

DropZone::Drop DropZone::EndDrag(GameCard& card, CardInPlaySlot over) {
  if (!gameMaster.DragEnabled()) return Drop::Ignored;
  const bool wasInPlay = card.position == CardPosition::IN_PLAY;
  if (wasInPlay && card.inPlaySlot == over) return Drop::Placed;
  const bool isOverFreeSlot = over != CardInPlaySlot::NONE && !CardIn(static_cast<int>(over));
  if (isOverFreeSlot && gameMaster.PlaceCard(card, over)) return Drop::Placed;
  gameMaster.TakeBackCard(card);
  if (!isOverFreeSlot) return Drop::BackToHand;
  return card.IsLocked() ? Drop::Locked : Drop::NotEnoughEnergy;
}

void DropZone::CardHovered(GameCard& held, CardInPlaySlot over, bool onRightHalf) {
  constexpr int middle = 1;
  const int slot = static_cast<int>(over);
  const GameCard* occupant = CardIn(slot);
  const int next = slot + (onRightHalf ? -1 : 1);
  if (!gameMaster.DragEnabled() || !occupant || occupant == &held || next < 0 || next > 2) return;
  // From an outer slot the way leads through the middle, whose card goes on to the other end.
  if (next == middle) MoveCardToSlot(held, middle, 2 - slot);
  MoveCardToSlot(held, slot, next);
}

// A card that is held has left its slot free for others, though it still counts there until it is let go.
bool DropZone::MoveCardToSlot(GameCard& held, int from, int to) {
  GameCard* card = CardIn(from);
  GameCard* other = CardIn(to);
  if (!card || card == &held) return false;
  if (other == &held) return gameMaster.SwapCards(*card, held);
  return gameMaster.PlaceCard(*card, static_cast<CardInPlaySlot>(to));
}
