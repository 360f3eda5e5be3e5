#pragma once
#include <optional>

#include "engine/data/Json.h"

class Customer;

// How far a new player has come: the node "prefs/<uid>/firstRun", which the operator begins.
struct FirstRun {
  std::optional<int> position;  // on the road of GameIntroController; none for old accounts
  int starterPack = 0;          // chosen, by the task that is claimed for it

  static FirstRun& Get();  // of the player who is signed in
  void SetPosition(int value);
  void SetStarterPack(int task);
  void Follow();  // the player's other device may go on meanwhile, and nobody is led back

  template <class V>
  void Members(V&& v) {
    v("position", position);
    v("starterPack", starterPack);
  }
};
