#pragma once
#include "battle/engine/rules/GameAgent.h"
#include "engine/core/Tween.h"
#include "engine/ui/Line.h"

// A beam from the card whose ability acts to what it acts on. It follows both.
class TargetingBeam : public Component {
 public:
  bool onPlayStayActive = false;  // while cards are being placed

  void SetStartAndEnd(Object& start, Object& end);
  void AnimateMainLaserIn(bool isPositiveEffect);
  void FadeMainLaserOut();

  void Bind(Binder& bind) override;
  void Update() override;

 private:
  Ref<Line> glow, core;
  Ref<Object> tip, start, end;
  float reach = 0;  // 0 to 1, towards the end
  bool leaving = false;
};

// All beams of the battle, by the cards that they come from.
class GameAgentOriginView : public Component {
 public:
  void PlaySimpleTargetingBeamAppearOnly(const GameAgent* agent, Object& from, Object& target,
                                         bool isPositiveEffect, bool persistOnPlay);
  void TryClearAllSimpleTargetingBeams();  // of everybody
  // Of one card, in a second; with `onPlay` those that stay while cards are placed are left.
  void ClearWithDelay(const GameAgent& agent, bool onPlay);

 private:
  struct Beam {
    const GameAgent* agent;
    Ref<TargetingBeam> line;
  };
  std::vector<Beam> activeTargetingLines;

  void Clear(const GameAgent& agent, bool onPlay);
};
