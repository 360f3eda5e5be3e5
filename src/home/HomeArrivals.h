#pragma once
#include <span>

#include "engine/core/Answer.h"

class Customer;

// What may come up by itself when the player comes home. They are asked in the order of the table in
// HomeArrivals.cpp; the first that shows something ends it, so the others have their turn another time. A
// feature adds its line:
//
//   {.ask = [](Customer& player, const Answer<bool>& shown) { shown(AskFor(player)); }},
struct HomeArrival {
  void (*ask)(Customer&, const Answer<bool>& shown);  // answers in any case, now or later
  bool seldom = false;  // not again when the player was here less than a minute ago

  static std::span<const HomeArrival> All();
  // What the player has left for another screen comes in with home, and nothing else comes up: false when
  // there is none.
  static bool ComeBack();
};
