#pragma once
#include "engine/core/Object.h"

class GameAgentOriginView;

// Plays every effect of a battle by its name.
class BattleEffectsPage : public Component {
 public:
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<Object> source, target, face, names;
  Ref<GameAgentOriginView> beams;

  void Offer(const std::string& name, std::function<void()> play);
  void ShowBeam(bool isPositive);
};
