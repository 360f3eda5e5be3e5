#pragma once
#include "engine/core/Component.h"

// Begins a match that counts: finds an opponent of about the player's strength, tells the backend, and goes
// to the battle. A tile of the home screen carries it.
class CasualMatch : public Component {
 public:
  void Begin();

  void Bind(Binder& bind) override;

 private:
  RoutineHandle searching;

  Routine FindOpponent();
  static void Fail();
};
