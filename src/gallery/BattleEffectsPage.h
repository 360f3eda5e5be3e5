#pragma once
#include "engine/core/Object.h"
#include "gallery/SilentMatch.h"

class GameAgentOriginView;
class GameCardManagerView;

// Plays every effect of a battle by its name, on two real cards of a match.
class BattleEffectsPage : public Component {
 public:
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  SilentMatch match;
  Ref<GameCardManagerView> source, target;
  Ref<Object> names;
  Ref<GameAgentOriginView> beams;

  void Lay(GameCardManagerView& view, const std::string& code);
  void Offer(const std::string& name, std::function<void()> play);
  void OfferFlights();
  void OfferCardEffects();
  void OfferMovements();
  void ShowBeam(bool isPositive);
  void Toggle(const Ability& ability);
};
