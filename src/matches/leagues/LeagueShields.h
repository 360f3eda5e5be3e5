#pragma once
#include "engine/core/Object.h"

struct LeagueStatusDetail;
struct LeagueTierDetail;

// A row of shields: one for each point from a tier to the next, full when the player has won it.
class LeagueShields : public Component {
 public:
  void Show(const LeagueTierDetail& tier, const LeagueStatusDetail& season);
  static constexpr const char* wonShield = "Leagues/shield";
  void Show(int64_t won, int64_t all, const char* wonSprite = wonShield);
};
