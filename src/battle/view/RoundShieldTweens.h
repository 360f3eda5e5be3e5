#pragma once
#include "battle/view/RoundLozengeView.h"
#include "ui/effects/ImageFills.h"

// The shield that says who won a round. It comes up, is read, and flies into the round's token.
class RoundShieldTweens : public Component {
 public:
  Routine Play(bool hasWon, int currentRoundNumber, RoundLozengeView& target);

  void Bind(Binder& bind) override;

 private:
  Ref<Object> winShieldObject, lossShieldObject;
  Ref<Text> roundText;
  std::vector<Ref<ImageFillChain>> ribbons;  // of either shield

  void UnrollRibbons();
};
