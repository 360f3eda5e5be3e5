#pragma once
#include "battle/requests/BattleResponses.h"
#include "battle/view/NumberLabel.h"

// How a match has changed the player's score in an event.
class EventScoreView : public Component {
 public:
  void SetUIForEventsScore(const BattleScore& battleScore, bool won);
  Routine Play();

  void Bind(Binder& bind) override;

 private:
  Ref<NumberLabel> eventScoreLabel;
  Ref<Text> eventScoreGainedLabel;
  BattleScore score;
};
