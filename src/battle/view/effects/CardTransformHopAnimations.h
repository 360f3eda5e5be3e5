#pragma once
#include "engine/core/Sequence.h"

// The flourish with which a card shows itself on the table, in the manner of its album. Holds all that is
// seen of the card, so the card itself can move meanwhile. Elsewhere than in a play slot it keeps still.
class CardTransformHopAnimations : public Component {
 public:
  enum class HopAnimationType { LiftTop, LiftBottom, SmallHop, BigStomp, SwipeForward };
  HopAnimationType hopType = HopAnimationType::SmallHop;

  void InitialiseAnimationTypeFromAlbum(const std::string& albumKey);  // an unknown one changes nothing
  void PlayCardHop();
  void ResetPosition() { hop.Kill(); }  // stops where it is

  void Bind(Binder& bind) override;

 private:
  Tween hop;

  bool IsInPlaySlot() const;
};
