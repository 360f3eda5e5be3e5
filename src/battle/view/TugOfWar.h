#pragma once
#include "battle/view/NumberLabel.h"
#include "engine/ui/Image.h"
#include "engine/ui/Panel.h"

// The round's score as a tug-of-war: a referee carries a shield with the lead on it towards who is behind.
class TugOfWar : public Component {
 public:
  // To the player's lead, or behind 0 the opponent's.
  void ApplyMovementToShieldBars(int newRoundDiff, double seconds, bool willPlayAudio);
  void ChangeArena(const std::string& albumKey);  // each has its own referee
  // A score above a hundred frightens it.
  Routine AddDelayForRefereeScaredAnimation(int power, int direction);
  // How long a turn score moves the shield.
  static double CalculateRefereeMovementTime(int turnScore);

  void Bind(Binder& bind) override;
  void Awake() override;

 protected:
  Ref<Object> shieldHolder;
  void Face(int direction);            // 1: to the right, -1: to the left
  virtual void MoveShield(float pos);  // 0: the opponent's greatest lead, 1: the player's

 private:
  Ref<Object> playerBar, opponentBar, referee;
  Ref<Panel> background;
  Ref<Object> shieldImage;  // with its rim
  Ref<Image> shield, scoreboard;
  Ref<NumberLabel> leadLabel;
  float shieldPathPos = 0.5f;
  Tween walking, bounce;
  Timer ticking;

  void CheckCurrentScoreShield(int diff);
};
