#pragma once
#include "battle/engine/match/DropZone.h"
#include "battle/engine/match/GameMaster.h"
#include "battle/view/Draggable.h"
#include "battle/view/HandResizer.h"
#include "battle/view/SideView.h"

// All cards of the match on the screen: where they lie, and what the player's finger does with them.
class CardTable : public Component {
 public:
  Event<const GameCard&> cardTapped;
  Event<> cardsMove;                  // by the finger
  Event<const std::string&> refused;  // with the reason, for the player

  void Play(GameMaster& match, SideView& player, SideView& opponent);

  void CardMoved(GameCard& card);
  GameCardManagerView* ViewOf(const GameCard& card) const;
  void ShowPlayableCards();
  void DropAll();  // the turn ends under the finger
  void PutInPlace();

  // --- For the card under the finger ---
  // Whatever the finger wants of a card in the small hand, it only enlarges that.
  bool EnlargesHand(const GameCard& card);
  void Tap(const GameCard& card);
  bool CanTake(const GameCard& card) const;
  float TableScale(const GameCardManagerView& view) const;
  // Whether the card lies over a slot that takes it.
  bool DragChanged(const GameCardManagerView& view, Vec2 finger);
  void DragEnded();
  void MakeRoom(const GameCardManagerView& view, Vec2 finger);
  void Drop(GameCardManagerView& view, Vec2 finger);
  void ReturnCard(GameCardManagerView& view);

  void OnRectChanged() override { PutInPlace(); }

 private:
  GameMaster* gameMaster = nullptr;  // of the screen, which this is a part of
  Ref<SideView> playerSide, opponentSide;
  Ref<HandResizer> hand;
  const GameCard* previewed = nullptr;  // held over a slot that would take it
  CardInPlaySlot refusedAt = CardInPlaySlot::NONE;
  std::unordered_map<const GameCard*, Ref<GameCardManagerView>> views;

  SideView& SideOf(const GameCard& card) const { return card.IsOpponents() ? *opponentSide : *playerSide; }
  GameCardManagerView& Deal(GameCard& card);
  void PutAway(GameCard& card);
  CardInPlaySlot SlotAt(Vec2 finger) const;  // NONE beside the slots
  bool IsFreeFor(CardInPlaySlot slot, const GameCard& card) const;
  bool CanPlay(const GameCard& card) const;
  static std::string ReasonAgainst(const GameCard& card);
  void Preview(const GameCard* card);
  void HandResized();
};
