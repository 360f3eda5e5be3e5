#pragma once
#include "cards/model/Ability.h"

class GameAgent;

// One effect of one ability on one target, kept by the card or the side that it changes.
struct AbilityEffect {
  const Ability* ability;
  AbilityDuration durationRemaining;
  int durationRemainingTurns;
  GameAgent* agentResponsible;
  bool isOriginKnown;                // the player may see which card caused it
  bool animPlayed = false;           // for the view: shown already
  bool targetingLinePlayed = false;  // for the view: its line was drawn already
  int abilityEffectValue;
  bool isDebuff;
  bool onPlayPreview = false;     // applied while cards are still being placed: taken back if its card is
  bool cameAfterPlacing = false;  // this turn, when both sides had placed their cards

  AbilityEffect(GameAgent& agent, const Ability& ability, int value);
  // As a copy for the match history, which has nothing to show yet.
  AbilityEffect ForHistory() const;

  AbilityEffectEnum Kind() const { return ability->abilityEffect; }
  bool IsFrom(const Ability& cause, const GameAgent& agent) const {
    return ability == &cause && agentResponsible == &agent;
  }
};
