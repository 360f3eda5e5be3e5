#pragma once
#include "battle/engine/match/DatabaseCatalogue.h"
#include "battle/engine/rules/MatchState.h"
#include "engine/core/Object.h"

class GameAgentOriginView;
class GameCardManagerView;

// Plays every effect of a battle by its name, on two real cards of a match.
class BattleEffectsPage : public Component {
 public:
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  BattleView silent;
  DatabaseCatalogue catalogue;
  MatchState match{silent, catalogue};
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
