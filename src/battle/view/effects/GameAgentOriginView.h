#pragma once
#include "battle/engine/rules/GameAgent.h"
#include "battle/view/effects/VFX_BaseLaserLine.h"

// The beams from cards whose abilities act to what they act on: of the whole battle, by card.
class GameAgentOriginView : public Component {
 public:
  void PlaySimpleTargetingBeamAppearOnly(const GameAgent* agent, Object& from, Object& target,
                                         bool isPositiveEffect, bool persistOnPlay);
  bool TryClearAllSimpleTargetingBeams();  // of everybody; whether there were any
  // Of one card, a second after the last request; with `onPlay` those that stay while cards are placed are
  // left.
  void ClearWithDelay(const GameAgent& agent, bool onPlay);
  bool HasTargetingLines() const { return !activeTargetingLines.empty(); }

 private:
  struct Beam {
    const GameAgent* agent;
    Ref<VFX_BaseLaserLine> line;
  };
  std::vector<Beam> activeTargetingLines;
  std::map<std::pair<const GameAgent*, bool>, Timer> clearing;  // by card, and whether on play

  void Clear(const GameAgent* agent, bool onPlay);
};
