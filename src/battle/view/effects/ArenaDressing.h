#pragma once
#include "engine/core/Object.h"

class LifeOnLandWindManager;
class PowerAmountTriggerCollider;

// What stands in an arena, before its scenery: things that grow or lie there and react when a side scores,
// and around Halloween, ghosts. It only decorates; a new arena is a new layout in templates/Battle/Arenas.
class ArenaDressing : public Component {
 public:
  void ChangeArena(const std::string& albumKey);
  // A turn's score sweeps through the arena, from whose it is.
  void Attack(int turnScore, bool isPlayer);
  void BlowWind(int windIntensity);
  void DressForHalloween();

  static bool IsHalloween(int64_t localTime);  // milliseconds since 1970

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<Object> props, season;
  Ref<PowerAmountTriggerCollider> attack;
  std::string shownArena;
};
